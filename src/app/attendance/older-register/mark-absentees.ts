import { Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { peopleOutline } from 'ionicons/icons';
import { map, Observable } from 'rxjs';
import { assertSuccess } from '../../core/http/reply';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { SendButton } from '../../core/loading/send-button';
import { Submission } from '../../core/loading/submission';
import { Id } from '../../core/models/model';
import { Batch } from '../../core/school/batch';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { SearchField } from '../../core/ui/search-field';
import { AttendanceListReply, AttendanceService } from '../attendance.service';
import { Marks } from '../marks';
import { RegisterLine } from '../register-line';
import { AbsenteeMark } from './absentee-mark';
import { AbsenteeRow, isAbsent, itemOf, rowOf } from './absentees';
import { SortButtonComponent } from './sort-button';
import { StudentSort, withName } from './student-sort';

/** The register of a class, for a day or for a lesson. */
export interface AbsenteeRegister {
  batch: Batch;
  /** In the server's format. */
  date: string;
  students: Observable<AttendanceListReply>;
  /** Needed to save the absentees of a lesson. Daily registers have none of these fields. */
  lesson?: { employee_id: Id; class_timing_id: Id; subject_id: Id };
  /** The page that shows the saved absentees, and its state. */
  report: string;
  reportState: (totalAbsentees: number) => object;
}

/** Marks the absentees, with one tap for each student, and saves the whole class. */
@Component({
  selector: 'mark-absentees',
  imports: [
    AbsenteeMark,
    EmptyState,
    IonContent,
    IonFooter,
    IonToolbar,
    LoadEnd,
    MoreRows,
    PageHeader,
    RegisterLine,
    SearchField,
    SendButton,
    SortButtonComponent,
    TranslatorPipe,
  ],
  templateUrl: './mark-absentees.html',
  styleUrl: './absentees.css',
})
export class MarkAbsentees {
  private readonly service = inject(AttendanceService);
  private readonly navigation = inject(NavController);

  /** Without a register, nothing is loaded. */
  readonly register = input<AbsenteeRegister>();

  readonly reply = load({
    params: () => this.register(),
    stream: ({ students }) => students.pipe(map(assertSuccess)),
  });
  private readonly marks = computed(
    () => new Marks(rowsOf(this.reply.value()), (row) => itemOf(row, !this.register()?.lesson)),
  );
  /** All students, also those that the search hides. */
  readonly students = computed(() => this.marks().rows());
  readonly batch = computed((): Batch => {
    const { batch } = this.register()!;
    return { ...batch, fullName: this.reply.value()?.batch_name ?? batch.fullName };
  });

  readonly sort = new StudentSort();
  readonly searchText = signal('');
  readonly shown = computed(() => withName(this.sort.sorted(this.students()), this.searchText()));
  readonly absentCount = computed(() => this.students().filter(isAbsent).length);
  readonly mayMark = computed(() => this.students().some(({ isEligible }) => isEligible));

  readonly submission = new Submission();
  readonly peopleOutline = peopleOutline;
  readonly changed = computed(() => this.marks().changed());

  change(changed: AbsenteeRow): void {
    this.marks().change(changed);
  }

  saveAttendance(): void {
    const { batch, date, students, lesson, report, reportState } = this.register()!;
    const newest = students.pipe(map(assertSuccess), map(rowsOf));
    const save = this.marks().save(newest, (rows) => {
      const request = this.service.markAttendance({
        attendance: this.sort.sorted(rows).map((row) => itemOf(row, !lesson)),
        ...lesson,
        batch_id: batch.id,
        date,
      });
      const { subject_id, class_timing_id } = lesson ?? {};
      return this.service.whileChanging(request, batch.id, date, subject_id, class_timing_id);
    });
    this.submission.send(save, { loader: 'saving' }).subscribe(() => {
      const state = reportState(this.absentCount());
      void this.navigation.navigateForward(report, { state });
    });
  }
}

const rowsOf = (reply?: AttendanceListReply): AbsenteeRow[] => (reply?.students ?? []).map(rowOf);
