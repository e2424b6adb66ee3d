import { Component, inject, input, output } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { map } from 'rxjs';
import { CommonService } from '../core/feedback/common.service';
import { Modals } from '../core/feedback/modals';
import { plainName } from '../core/files/download';
import { afterLostReply } from '../core/http/reply';
import { Submission } from '../core/loading/submission';
import { Texts } from '../core/texts/texts.service';
import { DocumentActions, failure } from './document-actions';
import { DocumentCard } from './document-card';
import {
  assertNotDenied,
  CategoryName,
  StudentDocService,
  StudentDocument,
} from './student-doc.service';

/** A list of documents, which the user can preview, download, edit and delete. */
@Component({
  selector: 'document-list',
  imports: [DocumentCard],
  template: `
    <ul class="lines">
      @for (document of documents(); track document.id) {
        <li>
          <document-card
            [document]="document"
            [editable]="editable()"
            (preview)="openPreview(document)"
            (more)="presentAlert(document)"
          />
        </li>
      }
    </ul>
  `,
})
export class DocumentList {
  private readonly service = inject(StudentDocService);
  private readonly actions = inject(DocumentActions);
  private readonly modals = inject(Modals);
  private readonly common = inject(CommonService);
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);
  private readonly deletion = new Submission();

  readonly documents = input.required<readonly StudentDocument[]>();
  /** The category of all documents. If it is undefined, each document has its own `category`. */
  readonly category = input<CategoryName>();
  /** The user may rename, move and delete the documents. */
  readonly editable = input(false);
  readonly deleted = output<StudentDocument>();
  /** Loads the documents again. Called if the reply to a deletion got lost. */
  readonly reload = input.required<() => void>();

  protected async openPreview(file: StudentDocument): Promise<void> {
    const { StudentDocumentPreviewPage } =
      await import('./student-document-preview/student-document-preview.page');
    await this.modals.ask(StudentDocumentPreviewPage, { file }, { cssClass: 'file-viewer-modal' });
  }

  protected async presentAlert(document: StudentDocument): Promise<void> {
    const action = await this.common.choose({
      header: this.texts.get('student-document.actions_for', {
        name: plainName(document.attachment_name),
      }),
      options: [
        { value: 'edit', name: 'button.edit' },
        { value: 'delete', name: 'button.delete' },
      ],
      value: 'edit',
    });
    if (action === 'delete') this.deleteFile(document);
    else if (action) this.editFile(document);
  }

  private editFile(document: StudentDocument): void {
    const category = this.category();
    void this.navigation.navigateForward('/student-doc-edit', {
      state: { documentfilesdata: document, isSearch: !category, categoryfilesdata: category },
    });
  }

  private deleteFile(document: StudentDocument): void {
    const request = this.service.studentDocDelete(document.id).pipe(
      map(assertNotDenied),
      afterLostReply(() => this.reload()()),
    );
    this.deletion
      .send(request, { loader: 'Deleting document', ...failure('delete_failed') })
      .subscribe(() => {
        this.actions.showToast('deleted', 'success');
        this.deleted.emit(document);
      });
  }
}
