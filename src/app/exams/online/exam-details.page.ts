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
import { isAndroid } from '../../core/platform/platform';
import { WatchedWindow } from '../../core/platform/watched-window';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { BlockedContent } from '../../core/ui/blocked-content';
import { LoadEnd } from '../../core/loading/load-end';
import { PageHeader } from '../../core/ui/page-header';
import { ExamFacts } from './exam-facts';
import { endOf } from './exam-window';
import { OnlineExamDetailsReply, OnlineExamProvider } from './online-exam.provider';

/** The instructions for an online exam, and the button that starts it. */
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
          this.endExam('online_exam.exam_not_found');
          return NEVER;
        }),
      ),
    forbidden: 'stay',
  });
  readonly instructions = [1, 2, 3, 4, 5] as const;
  private examWindow?: Subscription;
  private isOver = false;
  private isInSight = false;

  /** Returns to the list of exams. If a push notification has opened this page, the list is a new page. */
  readonly goback = (): void => {
    void this.navigation.navigateBack('/online-exam');
  };

  openInAppBrowser(url: string): void {
    // Ignores further taps, because the window takes a moment to appear.
    if (this.examWindow?.closed === false) return;
    // If the student closes the window, no toast appears.
    this.examWindow = this.windows
      .open(url)
      .pipe(
        // On iPhones, the window has no button.
        map((event) => endOf(event, isAndroid())),
        first((end) => !!end, {}),
      )
      .subscribe({
        next: (end) => this.endExam(end?.toast),
        error: () => this.endExam('toast.error_load_exam'),
      });
  }

  ionViewDidEnter(): void {
    this.isInSight = true;
    this.goBackIfOver();
  }

  ionViewWillLeave(): void {
    this.isInSight = false;
  }

  private endExam(toast?: string): void {
    if (toast) void this.common.presentToast(toast, 2000);
    this.isOver = true;
    this.goBackIfOver();
  }

  /**
   * The exam may end while another page is above this one, such as the page for a lost connection. This
   * page then goes back as soon as it is visible again.
   */
  private goBackIfOver(): void {
    if (this.isOver && this.isInSight)
      void this.navigation.pop().then((wentBack) => wentBack || this.goback());
  }
}

const ExamDetailsPageModule: Routes = [{ path: '', component: ExamDetailsPage }];

export default ExamDetailsPageModule;
