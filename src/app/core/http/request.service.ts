import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';

/** A GET as one promise, for code that awaits. */
@Service()
export class RequestService {
  private readonly http = inject(HttpClient);

  get<Answer>(url: string): Promise<Answer> {
    return firstValueFrom(this.http.get<Answer>(url));
  }
}
