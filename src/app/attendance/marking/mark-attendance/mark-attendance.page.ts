/*
 * Loads a register for the day and the mode on the screen, keeps the edits in a `Marks` object
 * derived from it, and sends them in `save`. Changing the day or the mode replaces the register
 * and with it the edits, so both ask first if `unsaved` is true. Pages that show saved marks are
 * reached through `open`, which can save beforehand. Rows in rapid mode save themselves; this
 * class only watches whether one of their marks is unknown.
 */
import { Component, computed, inject, signal, viewChildren } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { lockClosed, notificationsOutline, peopleOutline } from 'ionicons/icons';
import { map, Observable } from 'rxjs';
import { followToday } from '../../../core/dates/follow-today';
import { CommonService } from '../../../core/feedback/common.service';
import { Reply } from '../../../core/http/reply';
import { MoreRows } from '../../../core/lists/more-rows';
import { load } from '../../../core/loading/load';
import { SendButton } from '../../../core/loading/send-button';
import { Submission } from '../../../core/loading/submission';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { EmptyState } from '../../../core/ui/empty-state';
import { PageHeader } from '../../../core/ui/page-header';
import { pageState } from '../../../core/ui/page-state';
import { SessionGuard } from '../../../core/user/session-guard';
import { AttendanceRegisterType } from '../../attendance';
import { AttendanceService } from '../../attendance.service';
import { DayEnd } from '../../day-end';
import { DayStepper } from '../../day-stepper';
import { localDay } from '../../days';
import { Marks } from '../../marks';
import { MarkAttendanceState, NotificationStatusState } from '../../page-states';
import { RegisterLine } from '../../register-line';
import { NormalMode } from './normal-mode';
import { RapidMode } from './rapid-mode';
import { AttendanceRow, isAllAbsent, itemOf, markAll, Register, registerOf } from './register';
import { StudentMark } from './student-mark';

/** Marks the absent and late students of a class, for a day or for a lesson. */
@Component({
  selector: 'app-mark-attendance',
  imports: [
    DayEnd,
    DayStepper,
    EmptyState,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonToggle,
    IonToolbar,
    MoreRows,
    NormalMode,
    PageHeader,
    RapidMode,
    RegisterLine,
    SendButton,
    StudentMark,
    TranslatorPipe,
  ],
  templateUrl: './mark-attendance.page.html',
  styleUrl: './mark-attendance.page.css',
})
export class MarkAttendancePage {
  private readonly service = inject(AttendanceService);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);
  /**
   * May be empty: `register` then gets no state to load with. `send` relies on a session with `!`,
   * so it must not run without one.
   */
  private readonly session = inject(SessionGuard).open({ userId: 'Account not found' });
  private readonly state = pageState<MarkAttendanceState>('batch');

  /**
   * Starts with the day from the previous page, or with today if that text isn't a date. From then
   * on, this signal is the current day, and `state.date` keeps the old one.
   */
  readonly day = signal(localDay(this.state.date));
  readonly mode = signal<'normal' | 'rapid'>('normal');
  /** The page's state with the day that is on the screen. */
  readonly shownState = computed<MarkAttendanceState>(() => ({ ...this.state, date: this.day() }));

  readonly register = load({
    // A change of the mode also loads the saved marks again.
    params: () => this.session && { state: this.shownState(), mode: this.mode() },
    stream: ({ state }) => this.loadRegister(state),
    forbidden: 'push',
    toast: null,
    refused: 'mark_attendance.failed_to_load',
  });
  /** Each loaded register has its own marks. So a slow save never sends the marks of another day. */
  private readonly marks = computed(
    () =>
      new Marks(this.register.value()?.rows ?? [], (row) =>
        itemOf(row, this.state.attendanceRegisterType, (type) => type),
      ),
  );
  /**
   * These are the edited rows, not the loaded ones. They start afresh when `marks` is replaced
   * after a load.
   */
  readonly rows = computed(() => this.marks().rows());
  readonly changed = computed(() => this.marks().changed());
  /**
   * The query is a signal, so `unsaved` is computed again when rows appear or vanish, not just
   * when one of them changes.
   */
  private readonly rapidRows = viewChildren(RapidMode);
  /** Also true while nobody knows whether the server has saved a mark of rapid mode. */
  readonly unsaved = computed(
    () => this.changed() || this.rapidRows().some((row) => row.isUnknown()),
  );
  readonly isAllAbsent = computed(() => isAllAbsent(this.rows()));

  readonly submission = new Submission();

  readonly lockClosed = lockClosed;
  readonly notificationsOutline = notificationsOutline;
  readonly peopleOutline = peopleOutline;

  constructor() {
    // The condition is false while marks are unsaved, because a new day would load another
    // register and drop them.
    followToday(this.day, () => !this.unsaved());
  }

  async changeDay(day: string): Promise<void> {
    if (await this.mayReload()) this.day.set(day);
  }

  async changeMode(toggle: { checked: boolean }): Promise<void> {
    if (await this.mayReload()) this.mode.set(toggle.checked ? 'rapid' : 'normal');
    // The toggle has already moved when this runs. If the teacher doesn't agree, `mode` is
    // unchanged, and this line moves the toggle back to match it.
    toggle.checked = this.mode() === 'rapid';
  }

  /** A reload drops unsaved marks, so the teacher must agree first. */
  private async mayReload(): Promise<boolean> {
    // Passes the signal rather than its value, so that it can be read again later.
    return this.common.mayDiscard(this.unsaved);
  }

  markAll(isAbsent: boolean): void {
    this.marks().update((rows) => markAll(rows, isAbsent));
  }

  change(changed: AttendanceRow): void {
    this.marks().change(changed);
  }

  save(andThen?: () => void): void {
    // Read once, because `send` is a callback and the day may have changed by the time it runs.
    // The marks then still go to the day they were made for.
    const state = this.shownState();
    const { batch, date, subjectId, classTimingId } = state;
    const lesson = [batch.id, date, subjectId, classTimingId] as const;
    // The register as the server has it now, for `Marks.save` to use besides the rows loaded with
    // the page. It is sent without a sort order, as only the records matter here.
    const newest = this.service
      .loadRegisterNow(...lesson)
      .pipe(map((reply) => registerOf(reply).rows));
    // Needs a loaded register. Like `state`, it is read before sending, since a reload could
    // replace it.
    const { isCustomAttendanceEnabled } = this.register.value()!;
    const saving = this.marks().save(newest, (rows) =>
      this.send(state, rows, isCustomAttendanceEnabled),
    );
    this.submission
      .send(this.service.whileChanging(saving, ...lesson), {
        loader: 'Saving',
        // Names a text only if there is no reason and the status isn't 500. For example, a 422
        // without a reason gives `failed_to_mark`.
        toast: (reason, status) =>
          reason || status === 500 ? undefined : 'mark_attendance.failed_to_mark',
      })
      .subscribe(() => {
        // Runs only after a successful save, so a page opened by `andThen` can already show the
        // new marks. After a failure, the teacher stays here.
        void this.common.presentToast('mark_attendance.marked', 2000);
        andThen?.();
      });
  }

  private loadRegister(state: MarkAttendanceState): Observable<Register> {
    const { batch, date, subjectId, classTimingId, sort_by } = state;
    return this.service
      .loadPeriodAttendanceOnNew(batch.id, date, subjectId, classTimingId, sort_by)
      .pipe(map((reply) => registerOf(reply, sort_by)));
  }

  private send(
    state: MarkAttendanceState,
    rows: AttendanceRow[],
    hasLabels: boolean,
  ): Observable<Reply> {
    // With custom attendance, `itemOf` gets a function that turns a type into the id of its label;
    // otherwise it gets undefined.
    const { batch, date, subjectId, classTimingId, attendanceRegisterType } = state;
    const labelOf = hasLabels
      ? (type: string) => this.service.getCustomAttendanceLabelIdFromType(type)
      : undefined;
    // Spreading `false` adds nothing. So a daily register sends only the marks, the class and the
    // date, while a lesson also sends the user, the time slot and the subject.
    return this.service.markAttendance({
      attendance: rows.map((row) => itemOf(row, attendanceRegisterType, labelOf)),
      ...(attendanceRegisterType === AttendanceRegisterType.SUBJECT_WISE && {
        employee_id: this.session!.userId,
        class_timing_id: classTimingId,
        subject_id: subjectId,
      }),
      batch_id: batch.id,
      date,
    });
  }

  /** Notifications and reports contain only saved marks, so the teacher can save first. */
  private async open(page: string, state: object): Promise<void> {
    // A function, because the page may open at once, after a save or not at all.
    const open = () => void this.navigation.navigateForward(page, { state });
    // Checks `changed`, not `unsaved`: an unknown mark in rapid mode doesn't hold up the next
    // page. Only 'ask' leads to the question below; 'leave' opens the page, and any other result
    // stays here.
    const next = await this.common.whenSent(this.changed);
    if (next !== 'ask') return next === 'leave' ? open() : undefined;
    const answer = await this.common.ask({
      header: 'mark_attendance.not_saved_yet',
      message: '',
      confirm: 'button.save',
      cancel: 'mark_attendance.without_saving',
    });
    // The cancel button means "without saving", so its answer opens the page too. Only an empty
    // answer keeps the teacher here.
    if (answer === 'confirm') this.save(open);
    else if (answer) open();
  }

  notify(): void {
    const { batch, date, subjectId, subjectName, classTimingId, attendanceRegisterType } =
      this.shownState();
    // Written out because the next page uses other names, such as `subject_id` for `subjectId`.
    const state: NotificationStatusState = {
      batch,
      date,
      subject_id: subjectId,
      subject_name: subjectName,
      class_timing_id: classTimingId,
      attendanceRegisterType,
    };
    void this.open('/notification-status', state);
  }

  viewReports(): void {
    // Passes `shownState` rather than `state`, so that the reports get the day on the screen.
    void this.open('/mark-attendance-report', this.shownState());
  }
}

const MarkAttendancePageModule: Routes = [{ path: '', component: MarkAttendancePage }];

export default MarkAttendancePageModule;
