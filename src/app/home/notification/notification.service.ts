import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { AppSettings } from '../../core/settings/app-settings';

/** The user's notifications on the school's server. */
@Service()
export class NotificationService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api/notifications`;

  /** The first page is 1. */
  loadNotifications(page: number): Observable<{ notifications?: object[] }> {
    return this.http.get<{ notifications?: object[] }>(this.url, { params: { page } });
  }

  loadUnreadCount(): Observable<{ count: number }> {
    return this.http.get<{ count: number }>(`${this.url}/unread_count`);
  }
}
