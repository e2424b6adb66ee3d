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

/** The students of a class. A tap on a student opens their profile. */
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
    // For the server, the first page is 0 and the second page is 2.
    this.provider.loadBatchStudents(this.batch.id, page === 1 ? 0 : page).pipe(
      map((reply) => (page === 1 ? assertSuccess(reply) : reply)),
      map(listOf('students')),
      map((students) => students.map((student) => new StudentData(student))),
    ),
  );
  readonly searchText = signal('');
  /** If the search finds few students, `<list-end>` stays visible and loads the next page. */
  readonly found = computed(() => {
    const text = this.searchText().trim().toLowerCase();
    return this.students.rows().filter(({ fullName }) =>
      String(fullName ?? '')
        .toLowerCase()
        .includes(text),
    );
  });

  readonly peopleOutline = peopleOutline;
  readonly opening = new Submission();
  readonly openingId = signal<Id | undefined>(undefined);

  constructor() {
    if (inject(SessionGuard).open()) this.students.restart();
  }

  loadProfile(id: Id): void {
    if (this.opening.sending()) return;
    this.openingId.set(id);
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
