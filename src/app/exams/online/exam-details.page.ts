import { Component, inject } from '@angular/core';
import { ActivatedRoute, Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonCard } from '@ionic/angular/ion-card';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { catchError, first, map, NEVER, Subscription } from 'rxjs';
import { DebounceClick } from '../../core/behaviours/debounce-click';
import { CommonService } from '../../core/feedback/common.service';
import { load } from '../../core/loading/load';
import { assertSuccess, Refusal } from '../../core/http/reply';
import { HideIfLumoraEnabled } from '../../core/partner/lumora-visibility';
import { WatchedWindow } from '../../core/platform/watched-window';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { BlockedContent } from '../../core/ui/blocked-content';
import { LoadEnd } from '../../core/loading/load-end';
import { PageHeader } from '../../core/ui/page-header';
import { ExamFacts } from './exam-facts';
import { endOf } from './exam-window';
import { OnlineExamDetailsReply, OnlineExamProvider } from './online-exam.provider';

/** What a student should know before an online exam, and the way into it. */
@Component({
  selector: 'page-exam-details',
  imports: [
    BlockedContent,
    DebounceClick,
    ExamFacts,
    HideIfLumoraEnabled,
    IonButton,
    IonCard,
    IonContent,
    LoadEnd,
    PageHeader,
    TranslatorPipe,
  ],
  templateUrl: './exam-details.page.html',
  styleUrl: './exams.css',
})
export class ExamDetailsPage {
  private readonly provider = inject(OnlineExamProvider);
  private readonly windows = inject(WatchedWindow);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);
  private readonly examId = inject(ActivatedRoute).snapshot.params['examId'] as string;

  readonly details = load({
    stream: () =>
      this.provider.getExamDetails(this.examId).pipe(
        map(assertSuccess),
        catchError((error: unknown) => {
          const reply = error instanceof Refusal && (error.reply as OnlineExamDetailsReply);
          if (!reply || reply.status !== 404) throw error;
          this.leave('online_exam.exam_not_found');
          return NEVER;
        }),
      ),
    forbidden: 'stay',
  });
  readonly instructions = [1, 2, 3, 4, 5] as const;
  private examWindow?: Subscription;
  private isOver = false;
  private isInSight = false;

  /** The list of exams, as it lies below or, after a push, a new one. */
  readonly goback = (): void => {
    void this.navigation.navigateBack('/online-exam');
  };

  openInAppBrowser(url: string): void {
    // The window takes a moment to show. An impatient student taps again meanwhile.
    if (this.examWindow?.closed === false) return;
    // If the student closes the window, no toast appears.
    this.examWindow = this.windows
      .open(url)
      .pipe(
        map(endOf),
        first((end) => !!end, {}),
      )
      .subscribe({
        next: (end) => this.leave(end?.toast),
        error: () => this.leave('toast.error_load_exam'),
      });
  }

  ionViewDidEnter(): void {
    this.isInSight = true;
    this.stepBack();
  }

  ionViewWillLeave(): void {
    this.isInSight = false;
  }

  private leave(toast?: string): void {
    if (toast) void this.common.presentToast(toast, 2000);
    this.isOver = true;
    this.stepBack();
  }

  /** An exam may end while another page lies above this one: without a connection, say. */
  private stepBack(): void {
    if (this.isOver && this.isInSight)
      void this.navigation.pop().then((wentBack) => wentBack || this.goback());
  }
}

const ExamDetailsPageModule: Routes = [{ path: '', component: ExamDetailsPage }];

export default ExamDetailsPageModule;
