import { Component, inject, linkedSignal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonItem } from '@ionic/angular/ion-item';
import { IonList } from '@ionic/angular/ion-list';
import { IonRadio } from '@ionic/angular/ion-radio';
import { IonRadioGroup } from '@ionic/angular/ion-radio-group';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { map } from 'rxjs';
import { Dialog } from '../../core/feedback/modals';
import { listOf } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { Id } from '../../core/models/model';
import { BatchProvider } from '../../core/school/batch.provider';
import { SyncStore } from '../../core/store/sync-store';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { AssignmentSubject } from '../records';

interface BatchRecord {
  id: Id;
  full_name: string;
}

/** The last choice. The phone stores it in this form. */
interface StoredChoice {
  selectedBatch: BatchRecord;
  selectedSubjects?: AssignmentSubject;
}

const KEY = 'assignments_filter_subject_filter_data_2';

/** Lets the user choose any class and one of its subjects. Closes with the subject, or with nothing if cancelled. */
@Component({
  selector: 'page-batch-subject-select-modal',
  imports: [
    EmptyState,
    IonButton,
    IonContent,
    IonFooter,
    IonItem,
    IonList,
    IonRadio,
    IonRadioGroup,
    IonSelect,
    IonSelectOption,
    LoadEnd,
    TranslatorPipe,
  ],
  templateUrl: './batch-subject-select-modal.page.html',
  styles: `
    ion-footer {
      display: flex;
      flex-wrap: wrap;
      justify-content: end;
      padding: var(--space-s) var(--space-m);
    }
    ion-list.list-inset.list-md {
      margin-inline: 0;
    }
  `,
})
export class BatchSubjectSelectModalPage {
  readonly dialog = new Dialog<AssignmentSubject>();
  private readonly batchProvider = inject(BatchProvider);
  private readonly store = inject(SyncStore);
  private storedChoice = this.restoreSelection();

  readonly batches = load({
    stream: () =>
      this.batchProvider
        .loadAllBatches()
        .pipe(map((reply) => listOf('batches')(reply) as BatchRecord[])),
    forbidden: 'stay',
  });
  readonly batch = linkedSignal(() => {
    const batches = this.batches.value();
    return batches?.find(({ id }) => id === this.storedChoice?.selectedBatch.id) ?? batches?.[0];
  });
  /** A subject belongs to a class. So if the user chooses another class, the stored choice is removed. */
  readonly subjects = load({
    params: () => this.batch(),
    stream: ({ id }) => {
      if (this.storedChoice && this.storedChoice.selectedBatch.id !== id) this.clearFilter();
      return this.batchProvider
        .loadBatchSubjects(id)
        .pipe(map((reply) => listOf('subjects')(reply) as AssignmentSubject[]));
    },
    forbidden: 'stay',
  });
  readonly subject = linkedSignal(() =>
    this.subjects.value()?.find(({ id }) => id === this.storedChoice?.selectedSubjects?.id),
  );

  dismissWithData(): void {
    const choice = { selectedBatch: this.batch(), selectedSubjects: this.subject() };
    if (choice.selectedBatch) this.store.setItem(KEY, JSON.stringify(choice));
    this.dialog.close(this.subject());
  }

  private restoreSelection(): StoredChoice | undefined {
    try {
      const choice = JSON.parse(this.store.getItem(KEY) ?? '') as StoredChoice | null;
      return choice?.selectedBatch ? choice : undefined;
    } catch {
      return undefined;
    }
  }

  private clearFilter(): void {
    this.storedChoice = undefined;
    this.store.removeItem(KEY);
  }
}
