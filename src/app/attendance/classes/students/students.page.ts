import { Component, computed, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { peopleOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { assertSuccess, listOf, Refusal } from '../../../core/http/reply';
import { PagedList } from '../../../core/lists/paged-list';
import { ListEnd } from '../../../core/loading/list-end';
import { Submission } from '../../../core/loading/submission';
import { Id } from '../../../core/models/model';
import { StudentData } from '../../../core/models/records';
import { Batch } from '../../../core/school/batch';
import { BatchProvider } from '../../../core/school/batch.provider';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { EmptyState } from '../../../core/ui/empty-state';
import { PageHeader } from '../../../core/ui/page-header';
import { pageState } from '../../../core/ui/page-state';
import { SearchField } from '../../../core/ui/search-field';
import { UserPicture } from '../../../core/ui/user-picture';
import { ProfileService } from '../../../core/user/profile.service';
import { SessionGuard } from '../../../core/user/session-guard';
import { RegisterLine } from '../../register-line';

/** Who learns in a class: a tap shows all that the school knows of a student. */
@Component({
  selector: 'page-students',
  imports: [
    EmptyState,
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    IonSpinner,
    IonToolbar,
    ListEnd,
    PageHeader,
    RegisterLine,
    SearchField,
    TranslatorPipe,
    UserPicture,
  ],
  templateUrl: './students.page.html',
})
export class StudentsPage {
  private readonly provider = inject(BatchProvider);
  private readonly profiles = inject(ProfileService);
  private readonly navigation = inject(NavController);
  readonly batch = pageState<{ batch: Batch }>('batch').batch;

  readonly students = new PagedList((page) =>
    // The server calls the first page 0, and the second one 2.
    this.provider.loadBatchStudents(this.batch.id, page === 1 ? 0 : page).pipe(
      map((reply) => (page === 1 ? assertSuccess(reply) : reply)),
      map(listOf('students')),
      map((students) => students.map((student) => new StudentData(student))),
    ),
  );
  readonly key = signal('');
  /** While few are found, the list's end stays in sight and brings the others. */
  readonly found = computed(() => {
    const key = this.key().trim().toLowerCase();
    return this.students.rows().filter(({ fullName }) =>
      String(fullName ?? '')
        .toLowerCase()
        .includes(key),
    );
  });

  readonly peopleOutline = peopleOutline;
  readonly opening = new Submission();
  /** Whose profile is on its way. */
  readonly tapped = signal<Id | undefined>(undefined);

  constructor() {
    if (inject(SessionGuard).open()) this.students.restart();
  }

  loadProfile(id: Id): void {
    if (this.opening.sending()) return;
    this.tapped.set(id);
    const profile = this.profiles.loadStudnetProfile(id).pipe(
      map((reply) => {
        if (!reply.student) throw new Refusal(reply);
        return new StudentData(reply.student);
      }),
    );
    this.opening
      .send(profile, { forbidden: 'root' })
      .subscribe(
        (profile) => void this.navigation.navigateForward('/my-profile', { state: { profile } }),
      );
  }
}

const StudentsPageModule: Routes = [{ path: '', component: StudentsPage }];

export default StudentsPageModule;
