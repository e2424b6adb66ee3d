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

/** The last pick, as it is kept on the phone. */
interface Pick {
  selectedBatch: BatchRecord;
  selectedSubjects?: AssignmentSubject;
}

const KEY = 'assignments_filter_subject_filter_data_2';

/** Chooses any class, and one of its subjects. Closes with the subject, or with nothing. */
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
  private restored = this.restoreSelection();

  readonly batches = load({
    stream: () =>
      this.batchProvider
        .loadAllBatches()
        .pipe(map((reply) => listOf('batches')(reply) as BatchRecord[])),
    forbidden: 'stay',
  });
  readonly batch = linkedSignal(() => {
    const batches = this.batches.value();
    return batches?.find(({ id }) => id === this.restored?.selectedBatch.id) ?? batches?.[0];
  });
  /** A subject belongs to its class: with another one, none is chosen. */
  readonly subjects = load({
    params: () => this.batch(),
    stream: ({ id }) => {
      if (this.restored && this.restored.selectedBatch.id !== id) this.clearFilter();
      return this.batchProvider
        .loadBatchSubjects(id)
        .pipe(map((reply) => listOf('subjects')(reply) as AssignmentSubject[]));
    },
    forbidden: 'stay',
  });
  readonly subject = linkedSignal(() =>
    this.subjects.value()?.find(({ id }) => id === this.restored?.selectedSubjects?.id),
  );

  dismissWithData(): void {
    const pick = { selectedBatch: this.batch(), selectedSubjects: this.subject() };
    if (pick.selectedBatch) this.store.setItem(KEY, JSON.stringify(pick));
    this.dialog.close(this.subject());
  }

  private restoreSelection(): Pick | undefined {
    try {
      const pick = JSON.parse(this.store.getItem(KEY) ?? '') as Pick | null;
      return pick?.selectedBatch ? pick : undefined;
    } catch {
      return undefined;
    }
  }

  private clearFilter(): void {
    this.restored = undefined;
    this.store.removeItem(KEY);
  }
}
