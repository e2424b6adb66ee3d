import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { checkmarkCircleOutline, documentOutline, downloadOutline } from 'ionicons/icons';
import { map } from 'rxjs';
import { Dialog } from '../../core/feedback/modals';
import { plainName } from '../../core/files/download';
import { Downloader } from '../../core/files/downloader';
import { Refusal, statusOf } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { LoadFailed } from '../../core/loading/load-failed';
import { openLink, Outside } from '../../core/platform/outside';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { DocumentActions, failure, SavedFile } from '../document-actions';
import { showPages } from '../pdf';
import { assertStatus, StudentDocService, StudentDocument } from '../student-doc.service';

/** Returns the key of the `student-document` text that explains why there is no preview. */
function reasonFor(status?: number): string {
  if (status === 404) return 'not_found';
  if (status === 403) return 'access_denied';
  if (status === 0) return 'no_network';
  return status && status >= 500 ? 'server_error' : 'preview_failed';
}

/** Undefined for files that the preview can't show. */
function typeOf(contentType?: string | null): 'pdf' | 'image' | undefined {
  if (contentType?.includes('pdf')) return 'pdf';
  return contentType?.startsWith('image/') ? 'image' : undefined;
}

/** How long the notice about a saved file stays, in milliseconds. */
const NOTICE_TIME = 15_000;

/** Shows a document in a dialog above the list. */
@Component({
  selector: 'app-student-document-preview',
  imports: [
    EmptyState,
    IonButton,
    IonContent,
    IonFooter,
    IonIcon,
    IonSpinner,
    LoadFailed,
    PageHeader,
    TranslatorPipe,
  ],
  templateUrl: './student-document-preview.page.html',
  styleUrl: './student-document-preview.page.css',
})
export class StudentDocumentPreviewPage {
  private readonly service = inject(StudentDocService);
  private readonly actions = inject(DocumentActions);
  private readonly downloader = inject(Downloader);
  private readonly outside = inject(Outside);
  readonly dialog = new Dialog();

  readonly icons = { checkmarkCircleOutline, documentOutline, downloadOutline };
  readonly file = input.required<StudentDocument>();
  readonly preview = load({
    params: () => this.file().id,
    stream: (id) =>
      this.service.documentPreviewUrl(id).pipe(
        map((reply) => {
          const { document } = assertStatus(reply);
          const type = typeOf(document?.content_type);
          if (type && !document?.url) throw new Refusal(reply);
          return { ...document, type };
        }),
      ),
    ...failure(reasonFor, 'primary'),
  });
  readonly title = computed(() => {
    const name = this.preview.value()?.name;
    return name && plainName(name);
  });
  /** The state of the file itself. It is loaded again for each new address. */
  readonly fileState = linkedSignal<unknown, 'loading' | 'shown' | 'failed'>({
    source: this.preview.value,
    computation: () => 'loading',
  });
  readonly downloadDisabled = computed(
    () => statusOf(this.preview.error()) !== undefined || this.fileState() === 'failed',
  );
  readonly saved = signal<SavedFile | undefined>(undefined);
  private readonly frame = viewChild<ElementRef<HTMLDivElement>>('frame');

  constructor() {
    effect((onCleanup) => {
      const frame = this.frame()?.nativeElement;
      const url = this.preview.value()?.url;
      if (!frame || !url) return;
      const closed = new AbortController();
      onCleanup(() => closed.abort());
      frame.addEventListener('click', (tap) => openLink(tap, this.outside), closed);
      showPages(url, frame, closed.signal).then(
        () => !closed.signal.aborted && this.fileState.set('shown'),
        () => !closed.signal.aborted && this.fail('pdf_failed'),
      );
    });
  }

  readonly closeModal = () => this.dialog.close();

  fail(text: 'pdf_failed' | 'image_failed'): void {
    this.fileState.set('failed');
    this.actions.showToast(text, text === 'pdf_failed' ? 'danger' : 'primary');
  }

  async downloadDocument(): Promise<void> {
    const saved = await this.actions.downloadDocument(this.file());
    if (!saved) return;
    this.saved.set(saved);
    setTimeout(() => this.saved.set(undefined), NOTICE_TIME);
  }

  viewDownloadedCertificate({ address, contentType }: SavedFile): void {
    void this.downloader.openFile(address, contentType);
  }
}
