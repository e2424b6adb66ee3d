import { HttpClient } from '@angular/common/http';
import { inject, Service } from '@angular/core';
import { Observable } from 'rxjs';
import { Reply } from '../http/reply';
import { Id } from '../models/model';
import { AppSettings } from '../settings/app-settings';

/** A school year, under the server's own names. */
export interface AcademicYear {
  id: Id;
  name: string;
  /** True for the current year. */
  is_active?: boolean;
}

/** Loads the school years: `this.academicYears.load().pipe(map(listOf('academic_years')))`. */
@Service()
export class AcademicYears {
  private readonly http = inject(HttpClient);

  load(): Observable<Reply & { academic_years?: AcademicYear[] | null }> {
    return this.http.get<Reply>(`${AppSettings.APP_API_URL}api/academic_years`);
  }
}
