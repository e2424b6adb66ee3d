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
import { switchMap } from 'rxjs';
import { S3UploadPolicy, UploadProvider } from '../files/upload.provider';
import { cleanMarkup } from '../filters/clean-markup';
import { Id } from '../models/model';

/**
 * Turns a text area into an editor for formatted text, where the school takes its images:
 * `<textarea redactor id="content" [redactorData]="html" (redactorOnChange)="html = $event"></textarea>`.
 */
@Directive({ selector: 'textarea[redactor]', host: { '(input)': 'type()' } })
export class RichTextEditorDirective implements OnInit {
  private readonly uploads = inject(UploadProvider);
  private readonly views = inject(ViewContainerRef);
  private readonly textArea = inject<ElementRef<HTMLTextAreaElement>>(ElementRef).nativeElement;

  readonly id = input.required<string>();
  /** The text to start with, taken once the school has answered; later changes are not taken over. */
  readonly redactorData = input('');
  readonly redactorOnChange = output<string>();
  /** The server's id of an image that was put into the text. */
  readonly redactorImage = output<Id>();

  /** Without the editor, a text that stood before shows its markup and is changed as such. */
  private typesMarkup = false;

  ngOnInit(): void {
    // Nobody is to type into what is about to go.
    this.textArea.disabled = true;
    this.uploads
      .getS3Details('assignment', 'attachment', { is_public: true })
      .pipe(switchMap(({ policy }) => this.openEditor(policy)))
      .subscribe({ error: () => this.openTextArea() });
  }

  protected type(): void {
    const { value } = this.textArea;
    this.redactorOnChange.emit(this.typesMarkup ? value : asMarkup(value));
  }

  private openTextArea(): void {
    this.typesMarkup = !!this.redactorData();
    this.textArea.value = cleanMarkup(this.redactorData());
    this.textArea.disabled = false;
  }

  private async openEditor(policy: S3UploadPolicy['policy']): Promise<void> {
    if (!policy) throw new Error('The school takes no images.');
    const { RichTextEditor } = await import('./rich-text-editor');
    if (!this.textArea.isConnected) return;
    const html = cleanMarkup(this.redactorData());
    const { labels, ariaLabel, placeholder } = this.textArea;
    this.views.createComponent(RichTextEditor, {
      bindings: [
        inputBinding('html', () => html),
        inputBinding('label', () => labels[0]?.textContent ?? ariaLabel ?? ''),
        inputBinding('placeholder', () => placeholder),
        inputBinding('policy', () => policy),
        outputBinding<string>('htmlChange', (text) => this.redactorOnChange.emit(text)),
        outputBinding<Id>('imageUploaded', (id) => this.redactorImage.emit(id)),
      ],
    });
    this.textArea.hidden = true;
  }
}

/** Typed text keeps its lines, and its "<". */
function asMarkup(text: string): string {
  const paragraph = document.createElement('p');
  paragraph.textContent = text;
  return paragraph.innerHTML.replaceAll('\n', '<br>');
}
