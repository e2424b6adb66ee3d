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
import { askAgainOnEntry } from '../files/school-takes';
import { S3UploadPolicy, UploadProvider } from '../files/upload.provider';
import { cleanMarkup } from '../filters/clean-markup';
import { Failures } from '../loading/failures.service';
import { Id } from '../models/model';
import { RichTextEditor } from './rich-text-editor';

/**
 * Turns a text area into an editor for formatted text:
 * `<textarea redactor id="content" [redactorData]="html" (redactorOnChange)="html = $event"></textarea>`.
 * Pictures can be put in where the school takes them; where it could not be asked, a tap asks again.
 */
@Directive({ selector: 'textarea[redactor]', host: { hidden: '' } })
export class RichTextEditorDirective implements OnInit {
  private readonly views = inject(ViewContainerRef);
  private readonly textArea = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;

  readonly id = input.required<string>();
  /** The text to start with; later changes are not taken over, so draw the field once it is there. */
  readonly redactorData = input('');
  readonly redactorOnChange = output<string>();
  /** The server's id of an image that was put into the text. */
  readonly redactorImage = output<Id>();

  private readonly policy = signal<S3UploadPolicy['policy'] | undefined>(undefined);

  private readonly isPolicyUnknown = signal(false);
  private readonly failures = inject(Failures);
  private readonly request = inject(UploadProvider)
    .getS3Details('assignment', 'attachment', { is_public: true })
    .pipe(
      tap({
        next: ({ policy }) => this.policy.set(policy),
        error: () => this.isPolicyUnknown.set(true),
        complete: () => this.isPolicyUnknown.set(false),
      }),
    );

  constructor() {
    this.request.pipe(askAgainOnEntry(), takeUntilDestroyed()).subscribe();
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
        outputBinding<HTMLInputElement>('policyWanted', (chooser) => this.askAgain(chooser)),
        outputBinding<string>('htmlChange', (text) => this.redactorOnChange.emit(text)),
        outputBinding<Id>('imageUploaded', (id) => this.redactorImage.emit(id)),
      ],
    });
  }

  private askAgain(chooser: HTMLInputElement): void {
    this.request.subscribe({
      next: ({ policy }) => policy && chooser.click(),
      error: (error: unknown) => this.failures.show(error, { forbidden: 'stay' }),
    });
  }
}
