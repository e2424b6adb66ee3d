import { Component, inject, input, output } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { ModalController } from '@ionic/angular/modal-controller';
import { NavController } from '@ionic/angular/nav-controller';
import { map } from 'rxjs';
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

/** Documents one below the other, with all that can be done to each. */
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
  providers: [ModalController],
})
export class DocumentList {
  private readonly service = inject(StudentDocService);
  private readonly actions = inject(DocumentActions);
  private readonly modals = inject(ModalController);
  private readonly alerts = inject(AlertController);
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);
  private readonly deletion = new Submission();

  readonly documents = input.required<readonly StudentDocument[]>();
  /** The one that all of them are in; without it, each document names its own. */
  readonly category = input<CategoryName>();
  /** Whether the user may rename, move and delete them. */
  readonly editable = input(false);
  readonly deleted = output<StudentDocument>();

  protected async openPreview(file: StudentDocument): Promise<void> {
    const { StudentDocumentPreviewPage } =
      await import('./student-document-preview/student-document-preview.page');
    const modal = await this.modals.create({
      component: StudentDocumentPreviewPage,
      componentProps: { file },
      cssClass: 'file-viewer-modal',
    });
    await modal.present();
  }

  protected async presentAlert(document: StudentDocument): Promise<void> {
    const name = this.category()?.name ?? document.attachment_name;
    const alert = await this.alerts.create({
      header: this.texts.get('student-document.actions_for', { name }),
      inputs: [
        { type: 'radio', value: 'edit', label: this.texts.get('button.edit'), checked: true },
        { type: 'radio', value: 'delete', label: this.texts.get('button.delete') },
      ],
      buttons: [
        { text: this.texts.get('button.cancel'), role: 'cancel' },
        { text: this.texts.get('button.ok'), role: 'confirm' },
      ],
    });
    await alert.present();
    const { data, role } = await alert.onDidDismiss<{ values: 'edit' | 'delete' }>();
    if (role !== 'confirm') return;
    if (data?.values === 'delete') this.deleteFile(document);
    else this.editFile(document);
  }

  private editFile(document: StudentDocument): void {
    const category = this.category();
    void this.navigation.navigateForward('/student-doc-edit', {
      state: { documentfilesdata: document, isSearch: !category, categoryfilesdata: category },
    });
  }

  private deleteFile(document: StudentDocument): void {
    this.deletion
      .send(this.service.studentDocDelete(document.id).pipe(map(assertNotDenied)), {
        loader: 'Deleting document',
        ...failure('delete_failed'),
      })
      .subscribe(() => {
        this.actions.tell('deleted', 'success');
        this.deleted.emit(document);
      });
  }
}
