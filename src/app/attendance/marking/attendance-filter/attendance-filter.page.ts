/*
 * Leads the user through choices that build on each other: a course gives the classes, and a class
 * with a register for each lesson also needs a subject. Linked signals clear the later choices
 * when an earlier one changes. Each way out goes through `open`, which either shows the error of
 * the first missing choice or hands all choices to the next page as navigation state.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { NavController } from '@ionic/angular/nav-controller';
import { map } from 'rxjs';
import { dayText } from '../../../core/dates/dates';
import { assertSuccess } from '../../../core/http/reply';
import { load } from '../../../core/loading/load';
import { Id } from '../../../core/models/model';
import { Batch, Subject } from '../../../core/school/batch';
import { BatchProvider } from '../../../core/school/batch.provider';
import { Texts } from '../../../core/texts/texts.service';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { ChoiceField, Option } from '../../../core/ui/choice-field';
import { PageHeader } from '../../../core/ui/page-header';
import { AttendanceAction, AttendanceRegisterType } from '../../attendance';
import { SubjectsListState } from '../../page-states';

/** Lets the user choose a class, to mark its attendance, to notify the families or to open its reports. */
@Component({
  selector: 'app-attendance-filter',
  imports: [ChoiceField, IonButton, IonContent, IonFooter, PageHeader, TranslatorPipe],
  templateUrl: './attendance-filter.page.html',
  styleUrl: './attendance-filter.page.css',
})
export class AttendanceFilterPage {
  private readonly provider = inject(BatchProvider);
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);

  readonly courses = load({
    stream: () =>
      this.provider.loadCourseList().pipe(
        map(assertSuccess),
        map(({ courses, default_sorting_order }) => ({
          sortBy: default_sorting_order || undefined,
          options: (courses ?? []).map(({ id, course_name }) => ({ id, name: course_name })),
        })),
      ),
    forbidden: 'stay',
  });
  readonly course = signal<Id | undefined>(undefined);

  readonly batches = load({
    params: this.course,
    // The reply gives the register type once for all classes of the course, so `isSubjectWise` is
    // known before a class is chosen.
    stream: (course) =>
      this.provider.loadAllBatches(course).pipe(
        map(assertSuccess),
        map(({ batches, attendance_type, roll_no_enabled }) => ({
          options: (batches ?? []).map((batch) => new Batch(batch)),
          registerType: attendance_type,
          hasRollNumbers: roll_no_enabled === '1',
        })),
      ),
    forbidden: 'stay',
  });
  /** A change of the course clears the class. */
  readonly batch = linkedSignal<unknown, Id | undefined>({
    source: this.course,
    // The source only triggers the reset; its value isn't used. Since `subject` has `batch` as its
    // source, a new course clears the subject as well.
    computation: () => undefined,
  });
  readonly isSubjectWise = computed(
    () => this.batches.value()?.registerType === AttendanceRegisterType.SUBJECT_WISE,
  );

  readonly subjects = load({
    // For daily registers this stays undefined even after a class is chosen, so a change of the
    // class doesn't change the parameter.
    params: () => (this.isSubjectWise() ? this.batch() : undefined),
    stream: (batch) =>
      this.provider.loadBatchSubjects(batch).pipe(
        map(assertSuccess),
        map(({ subjects }) => (subjects ?? []).map((subject) => new Subject(subject))),
      ),
    forbidden: 'stay',
  });
  /**
   * A subject belongs to one class. Without this reset, `open` could pass on a subject of the
   * class chosen before.
   */
  readonly subject = linkedSignal<unknown, Id | undefined>({
    source: this.batch,
    computation: () => undefined,
  });

  /**
   * Starts with the default order, and the user may overwrite it. A new value of `courses` sets it
   * back to the default.
   */
  readonly sortBy = linkedSignal<Id | undefined>(() => this.courses.value()?.sortBy);
  readonly sortOptions = computed(() =>
    [
      { id: 'StudentName', name: 'attendance_filter.student_name' },
      // Also offered if it is the school's default: otherwise, the field couldn't show its name.
      ...(this.batches.value()?.hasRollNumbers || this.sortBy() === 'RollNo'
        ? [{ id: 'RollNo', name: 'attendance_filter.roll_no' }]
        : []),
      { id: 'AdmissionNo', name: 'attendance_filter.admission_no' },
    ].map(({ id, name }) => ({ id, name: this.texts.get(name) })),
  );
  /**
   * The shortened names exist only in these lists. `open` takes the class from `batches`, so the
   * next page gets its full name.
   */
  readonly courseOptions = computed(() => withShortNames(this.courses.value()?.options));
  readonly batchOptions = computed(() => withShortNames(this.batches.value()?.options));
  readonly subjectOptions = computed(() => withShortNames(this.subjects.value()));

  /** True after the user has chosen a class for the first time. */
  readonly isSortOffered = linkedSignal<unknown, boolean>({
    source: this.batch,
    // There is no previous value on the first run, which gives false. Once true, it stays true
    // when a new course clears the class, so the sort order doesn't disappear again.
    computation: (batch, previous) => !!batch || !!previous?.value,
  });

  /** Only the first missing choice shows an error, because the next ones depend on it. */
  private readonly firstMissing = computed(() => {
    // The returned words are also the ends of text keys: 'batch' becomes
    // `attendance_filter.select_batch` in `errorOf`.
    if (!this.course()) return 'course';
    if (!this.batch()) return 'batch';
    if (this.isSubjectWise() && !this.subject()) return 'subject';
    return this.sortBy() ? undefined : 'sort';
  });
  /**
   * Set by the first attempt to go on with a choice missing, and not reset. From then on, the
   * error moves along with `firstMissing` while the user fills in the fields.
   */
  private readonly showErrors = signal(false);
  readonly errorOf = (choice: string) =>
    this.showErrors() && this.firstMissing() === choice
      ? `attendance_filter.select_${choice}`
      : undefined;

  /** A class with a register for each lesson opens another page than a class with daily registers. */
  private open(lessonsPage: string, dayPage: string, action?: AttendanceAction): void {
    if (this.firstMissing()) return this.showErrors.set(true);
    // Nothing is missing at this point, so a class has been chosen from the loaded list. Both uses
    // of `!` rely on that.
    const { options, registerType } = this.batches.value()!;
    const state: SubjectsListState = {
      batch: options.find(({ id }) => id === this.batch())!,
      subject_id: this.subject(),
      date: dayText(new Date()),
      sort_by: String(this.sortBy()),
      attendanceRegisterType: registerType,
      action,
    };
    void this.navigation.navigateForward(this.isSubjectWise() ? lessonsPage : dayPage, { state });
  }

  markAttendance(): void {
    // Marking and notifying share `/subjects-list`, so `action` tells that page which of the two
    // the user wants.
    this.open('/subjects-list', '/mark-attendance', AttendanceAction.MARK_ATTENDANCE);
  }

  notificationStatus(): void {
    this.open('/subjects-list', '/notification-status', AttendanceAction.NOTIFY);
  }

  viewReports(): void {
    // Passes no `action`, because the reports have their own list of subjects.
    this.open('/report-subjects-list', '/mark-attendance-report');
  }
}

/**
 * Counted like `length`: a name of 45 stays whole, and one of 60 is cut to 45 plus the ellipsis.
 */
const LONGEST_NAME = 45;

/**
 * Passes undefined through, so a list without a value remains distinct from an empty one.
 */
const withShortNames = (options?: Option[]): Option[] | undefined =>
  options?.map(({ id, name }) => ({
    id,
    name: name && name.length > LONGEST_NAME ? `${name.slice(0, LONGEST_NAME)}…` : name,
  }));

const AttendanceFilterPageModule: Routes = [{ path: '', component: AttendanceFilterPage }];

/**
 * As the default export, the routes can be loaded lazily without naming them in the import.
 */
export default AttendanceFilterPageModule;
