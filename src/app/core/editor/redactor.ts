import {
  Directive,
  ElementRef,
  inject,
  input,
  inputBinding,
  OnInit,
  output,
  outputBinding,
  ViewContainerRef,
} from '@angular/core';
import { S3UploadPolicy, UploadProvider } from '../files/upload.provider';
import { cleanMarkup } from '../filters/clean-markup';

/**
 * Turns a text area into an editor for formatted text, where the school takes its images:
 * `<textarea redactor id="content" [redactorData]="html" (redactorOnChange)="html = $event"></textarea>`.
 */
@Directive({
  selector: 'textarea[redactor]',
  host: { '(input)': 'redactorOnChange.emit(textArea.value)' },
})
export class RichTextEditorDirective implements OnInit {
  private readonly uploads = inject(UploadProvider);
  private readonly views = inject(ViewContainerRef);
  protected readonly textArea = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;

  readonly id = input.required<string>();
  /** The text to start with; later changes are not taken over. */
  readonly redactorData = input('');
  readonly redactorOnChange = output<string>();
  /** The server's id of an image that was put into the text. */
  readonly redactorImage = output<string | number>();

  ngOnInit(): void {
    this.textArea.value = cleanMarkup(this.redactorData());
    this.uploads.getS3Details('assignment', 'attachment', { is_public: true }).subscribe({
      next: ({ policy }) => void this.openEditor(policy),
      error: () => undefined, // The plain text area serves as well.
    });
  }

  private async openEditor(policy: S3UploadPolicy['policy']): Promise<void> {
    const { RichTextEditor } = await import('./rich-text-editor');
    if (!this.textArea.isConnected) return;
    this.views.createComponent(RichTextEditor, {
      bindings: [
        inputBinding('html', () => this.textArea.value),
        inputBinding(
          'label',
          () => this.textArea.labels[0]?.textContent ?? this.textArea.ariaLabel ?? '',
        ),
        inputBinding('policy', () => policy),
        outputBinding<string>('htmlChange', (html) => this.redactorOnChange.emit(html)),
        outputBinding<string | number>('imageUploaded', (id) => this.redactorImage.emit(id)),
      ],
    });
    this.textArea.hidden = true;
  }
}
