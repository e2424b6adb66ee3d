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
import { cleanMarkup } from '../filters/clean-markup';
import { Id } from '../models/model';
import { RichTextEditor } from './rich-text-editor';

/**
 * Turns a text area into an editor for formatted text:
 * `<textarea redactor id="content" [redactorData]="html" (redactorOnChange)="html = $event"></textarea>`.
 * There is a button for images unless the school refuses them. Pasted images are uploaded, too.
 *
 * Don't send the text while `(redactorUploading)` is true: until then, nobody else can open its new images.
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
  /**
   * Emits true when the user begins to choose an image or pastes one, and false after the last upload. If an upload
   * has failed, a dialog tells the user first.
   */
  readonly redactorUploading = output<boolean>();

  ngOnInit(): void {
    const html = cleanMarkup(this.redactorData(), 'videos');
    const { labels, ariaLabel, placeholder } = this.textArea;
    this.views.createComponent(RichTextEditor, {
      bindings: [
        inputBinding('html', () => html),
        inputBinding('label', () => labels[0]?.textContent ?? ariaLabel ?? ''),
        inputBinding('placeholder', () => placeholder),
        outputBinding<string>('htmlChange', (text) => this.redactorOnChange.emit(text)),
        outputBinding<Id>('imageUploaded', (id) => this.redactorImage.emit(id)),
        outputBinding<boolean>('uploading', (isUploading) =>
          this.redactorUploading.emit(isUploading),
        ),
      ],
    });
  }
}
