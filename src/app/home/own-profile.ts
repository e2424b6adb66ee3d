import { inject, Service } from '@angular/core';
import { map, Observable, tap } from 'rxjs';
import { assertSuccess } from '../core/http/reply';
import { EmployeeDetails, StudentData } from '../core/models/records';
import { ProfileService } from '../core/user/profile.service';
import { Session } from '../core/user/session-guard';
import { UserService } from '../core/user/user.service';

/** The record of an employee or a student. The role decides which fields it has. */
export type Person = Partial<EmployeeDetails & StudentData>;

/** The record of the signed-in employee or student, or of the guardian's chosen child. */
@Service()
export class OwnProfile {
  private readonly profile = inject(ProfileService);
  private readonly user = inject(UserService);

  readonly stored = () => this.user.getUser<Person>() ?? {};

  /** Loads the record from the server and stores it for all pages. */
  load({ role, userId }: Session): Observable<Person> {
    const record: Observable<Person> =
      role === 'employee'
        ? this.profile.loadEmployeeProfile().pipe(
            map(assertSuccess),
            map(({ employee }) => new EmployeeDetails(employee)),
          )
        : this.profile.loadStudnetProfile(userId).pipe(
            map(assertSuccess),
            map(({ student }) => new StudentData(student)),
          );
    return record.pipe(tap((person) => this.user.setUser(person)));
  }
}
