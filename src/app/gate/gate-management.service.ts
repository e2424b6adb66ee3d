import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../core/http/reply';
import { Id } from '../core/models/model';
import { AppSettings } from '../core/settings/app-settings';

/** What the signed-in user may do with a kind of record: "index", "show", "create", "destroy", … */
export interface Privileges {
  actions?: string[] | null;
  show_reports?: unknown;
}

type Records = 'user_entries' | 'gate_passes' | 'visitor_records';
export type GateListReply = Reply & {
  [list in Records]?: object[] | null;
} & { pagination?: { total_page?: number } | null; privileges?: Privileges | null };

export interface GateDetailsReply extends Reply {
  data: object;
  privileges?: Privileges | null;
}

/** A page of a list; both days are sent, or none. */
export type GateQuery = { start_date: string; end_date: string; page: number } | { page: number };

/** Everything about the gate that the school server answers. */
@Service()
export class GateManagementService {
  private readonly http = inject(HttpClient);

  getUserEntryList(params: GateQuery): Observable<GateListReply> {
    return this.http.get<GateListReply>(urlOf('api/user_entry_logs'), { params });
  }

  getGatePassList(params: GateQuery): Observable<GateListReply> {
    return this.http.get<GateListReply>(urlOf('api/gate_passes'), { params });
  }

  getUserVisitList(params: GateQuery): Observable<GateListReply> {
    return this.http.get<GateListReply>(urlOf('api/visitor_records'), { params });
  }

  /** `path` is a `recordPath`. */
  getDetails(path: string): Observable<GateDetailsReply> {
    return this.http.get<GateDetailsReply>(urlOf(path));
  }

  deleteEntry(path: string): Observable<Reply> {
    return this.http.delete<Reply>(urlOf(path));
  }

  /** Notes when somebody with a pass came back. */
  updateGatePass(id: Id, { timeIn, twoWay }: { timeIn: string; twoWay?: unknown }) {
    return this.http.put<Reply>(urlOf(recordPath('api/gate_passes', id)!), {
      gate_passes: { time_in: timeIn, two_way: twoWay },
    });
  }

  /** Answers a visitor. */
  manualApproval(id: Id, status: 'approved' | 'denied'): Observable<Reply> {
    const url = urlOf(`${recordPath('api/visitor_records', id)}/update_status`);
    return this.http.patch<Reply>(url, {}, { params: { status } });
  }
}

const urlOf = (path: string) => AppSettings.APP_API_URL + path;

/** The path of one record. Its id may come from a push: nothing for one that would lead elsewhere. */
export function recordPath(path: string, id: Id | undefined): string | undefined {
  const text = String(id ?? '').trim();
  return ['', '.', '..'].includes(text) ? undefined : `${path}/${encodeURIComponent(text)}`;
}
