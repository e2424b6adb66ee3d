import { inject, Service } from '@angular/core';
import { map, Observable, tap } from 'rxjs';
import { assertSuccess } from '../core/http/reply';
import { EmployeeDetails, StudentData } from '../core/models/records';
import { ProfileService } from '../core/user/profile.service';
import { Session } from '../core/user/session-guard';
import { UserService } from '../core/user/user.service';

/** Everybody's record has the fields of his role. */
export type Person = Partial<EmployeeDetails & StudentData>;

/** The record of the signed-in employee or student, or of the guardian's selected ward. */
@Service()
export class OwnProfile {
  private readonly profile = inject(ProfileService);
  private readonly user = inject(UserService);

  /** As the phone knows it. */
  readonly known = () => this.user.getUser<Person>() ?? {};

  /** Fresh from the server, and then known to every page. */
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
