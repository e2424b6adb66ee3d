import { inject, Service } from '@angular/core';
import { map, Observable } from 'rxjs';
import { assertSuccessFlag } from '../../core/http/reply';
import { BatchProvider } from '../../core/school/batch.provider';
import { GateManagementService } from '../gate-management.service';
import { GateBatchData, GatePersonData, PersonKind } from './people';

/** Finds students and employees, and the groups that they belong to. */
@Service()
export class PeopleSearch {
  private readonly service = inject(GateManagementService);
  private readonly batches = inject(BatchProvider);

  /** Searches by a part of the name, or by the number on a card. Without a group, searches the whole school. */
  find(
    kind: PersonKind,
    { name = '', number = '', group = '' }: { name?: string; number?: string; group?: string },
  ): Observable<GatePersonData[]> {
    if (kind === 'student')
      return this.service
        .getStudents({ student_name: name, admission_no: number, batch_id: group })
        .pipe(
          map(assertSuccessFlag),
          map(({ student }) => (student ?? []).map((record) => new GatePersonData(record))),
        );
    return this.service
      .getEmployees({ employee_name: name, employee_no: number, department_id: group })
      .pipe(
        map(assertSuccessFlag),
        map(({ employees }) =>
          (employees ?? []).map(
            ({ employee_department_id, employee_department_name, employee_number, ...record }) =>
              new GatePersonData({
                ...record,
                batch_id: employee_department_id,
                batch_name: employee_department_name,
                admission_no: employee_number,
              }),
          ),
        ),
      );
  }

  loadGroups(kind: PersonKind): Observable<GateBatchData[]> {
    if (kind === 'student')
      return this.batches.loadAllBatches().pipe(
        map(assertSuccessFlag),
        map(({ batches }) => (batches ?? []).map((record) => new GateBatchData(record))),
      );
    return this.service.loadAllDepartment().pipe(
      map(assertSuccessFlag),
      map(({ departments }) =>
        (departments ?? []).map(
          ({ name, ...record }) => new GateBatchData({ ...record, full_name: name }),
        ),
      ),
    );
  }
}
