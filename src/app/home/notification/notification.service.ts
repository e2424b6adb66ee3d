import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { AppSettings } from '../../core/settings/app-settings';

/** The signed-in user's notifications, as the school's server keeps them. */
@Service()
export class NotificationService {
  private readonly http = inject(HttpClient);
  private readonly url = `${AppSettings.APP_API_URL}api/notifications`;

  /** Pages count from 1. */
  loadNotifications(page: number): Observable<{ notifications?: object[] }> {
    return this.http.get<{ notifications?: object[] }>(this.url, { params: { page } });
  }

  loadUnreadCount(): Observable<{ count: number }> {
    return this.http.get<{ count: number }>(`${this.url}/unread_count`);
  }
}
