/*
 * Displays an assignment that it gets as an input and opens the links to its files. A link takes
 * one of three ways: on iOS, PDF files are downloaded and other links open inside the app, while
 * all other platforms use the browser.
 */
import { Component, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { documentOutline } from 'ionicons/icons';
import { CustomDateFormatPipe, CustomTimeAgoPipe } from '../../core/dates/date-pipes';
import { CommonService } from '../../core/feedback/common.service';
import { Downloader } from '../../core/files/downloader';
import { isIos } from '../../core/platform/platform';
import { Outside } from '../../core/platform/outside';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ServerMarkup } from '../../core/ui/server-markup';
import { Assignment, EVALUATION_TYPE_MARKS } from '../records';

/** Shows the description, the due date and the files of an assignment. The page around it loads them. */
@Component({
  selector: 'assignment-overview',
  imports: [CustomDateFormatPipe, CustomTimeAgoPipe, IonIcon, ServerMarkup, TranslatorPipe],
  templateUrl: './assignment-overview.html',
  styleUrl: './assignment-overview.css',
})
export class AssignmentOverviewComponent {
  private readonly outside = inject(Outside);
  private readonly downloader = inject(Downloader);
  private readonly common = inject(CommonService);

  readonly assignment = input.required<Assignment>();
  protected readonly documentOutline = documentOutline;
  protected readonly byMarks = EVALUATION_TYPE_MARKS;

  protected async openLink(url: string): Promise<void> {
    // On iPhones, the browser inside the app can't show PDF files.
    if (isIos() && url.toLowerCase().includes('.pdf')) {
      // The test looks for ".pdf" anywhere in the address and ignores case, so "Report.PDF?v=2"
      // also comes here. The current time in the name keeps one download apart from the next.
      const fileName = `assignment_${Date.now()}.pdf`;
      await this.downloader.downloadWithNotice(
        { fileName, mimeType: 'application/pdf', url },
        'Viewing PDF',
      );
      return;
    }
    const opened = await (isIos() ? this.outside.openInApp(url) : this.outside.openInBrowser(url));
    // Reached only by links that were to be opened directly; the download above returns before
    // this message.
    if (!opened) void this.common.presentToast('toast.download_not_opened', 2000);
  }
}
