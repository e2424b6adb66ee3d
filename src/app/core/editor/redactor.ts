import {
  Directive,
  ElementRef,
  inject,
  input,
  inputBinding,
  OnInit,
  output,
  outputBinding,
  signal,
  ViewContainerRef,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { tap } from 'rxjs';
import { retryOnEntry } from '../files/school-accepts';
import { S3UploadPolicy, UploadProvider } from '../files/upload.provider';
import { cleanMarkup } from '../filters/clean-markup';
import { Failures } from '../loading/failures.service';
import { Id } from '../models/model';
import { RichTextEditor } from './rich-text-editor';

/**
 * Turns a text area into an editor for formatted text:
 * `<textarea redactor id="content" [redactorData]="html" (redactorOnChange)="html = $event"></textarea>`.
 * There is a button for images if the school accepts them. If the app couldn't ask the school, the button is
 * there too, and a tap asks again.
 *
 * An image appears in the text only after its upload. Don't send the text while `(redactorUploading)` is true.
 */
@Directive({ selector: 'textarea[redactor]', host: { hidden: '' } })
export class RichTextEditorDirective implements OnInit {
  private readonly views = inject(ViewContainerRef);
  private readonly textArea = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;

  readonly id = input.required<string>();
  /** The initial text. The editor ignores later changes, so create the field after the text has loaded. */
  readonly redactorData = input('');
  readonly redactorOnChange = output<string>();
  /** The server's id of an image that the user has added. */
  readonly redactorImage = output<Id>();
  /** Emits true when the user begins to choose an image, and false when its upload ends or the user cancels. */
  readonly redactorUploading = output<boolean>();

  private readonly policy = signal<S3UploadPolicy['policy'] | undefined>(undefined);

  private readonly isPolicyUnknown = signal(false);
  private readonly failures = inject(Failures);
  private readonly policyRequest = inject(UploadProvider)
    .getS3Details('assignment', 'attachment', { is_public: true })
    .pipe(
      tap({
        next: ({ policy }) => this.policy.set(policy),
        error: () => this.isPolicyUnknown.set(true),
        complete: () => this.isPolicyUnknown.set(false),
      }),
    );

  constructor() {
    this.policyRequest.pipe(retryOnEntry(), takeUntilDestroyed()).subscribe();
  }

  ngOnInit(): void {
    const html = cleanMarkup(this.redactorData(), 'videos');
    const { labels, ariaLabel, placeholder } = this.textArea;
    this.views.createComponent(RichTextEditor, {
      bindings: [
        inputBinding('html', () => html),
        inputBinding('label', () => labels[0]?.textContent ?? ariaLabel ?? ''),
        inputBinding('placeholder', () => placeholder),
        inputBinding('policy', this.policy),
        inputBinding('isPolicyUnknown', this.isPolicyUnknown),
        outputBinding<HTMLInputElement>('policyWanted', (chooser) =>
          this.requestPolicyAgain(chooser),
        ),
        outputBinding<string>('htmlChange', (text) => this.redactorOnChange.emit(text)),
        outputBinding<Id>('imageUploaded', (id) => this.redactorImage.emit(id)),
        outputBinding<boolean>('uploading', (isUploading) =>
          this.redactorUploading.emit(isUploading),
        ),
      ],
    });
  }

  private requestPolicyAgain(chooser: HTMLInputElement): void {
    this.policyRequest.subscribe({
      next: ({ policy }) => policy && chooser.click(),
      error: (error: unknown) => this.failures.show(error, { forbidden: 'stay' }),
    });
  }
}
