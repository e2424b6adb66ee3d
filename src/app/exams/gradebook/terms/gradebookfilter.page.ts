import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { ModalController } from '@ionic/angular/modal-controller';
import { close } from 'ionicons/icons';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { ExamFilter, Term, wordFor } from '../exam-groups';

/** Narrows the exam plan. Closes with the filter, or with nothing. */
@Component({
  selector: 'page-gradebookfilter',
  imports: [
    IonButton,
    IonButtons,
    IonContent,
    IonFooter,
    IonHeader,
    IonIcon,
    IonSelect,
    IonSelectOption,
    IonTitle,
    IonToolbar,
    TranslatorPipe,
  ],
  providers: [ModalController],
  templateUrl: './gradebookfilter.page.html',
})
export class GradebookfilterPage {
  readonly modals = inject(ModalController);
  readonly terms = input<Term[]>([]);
  /** The one in force. */
  readonly filter = input.required<ExamFilter>();

  readonly choice = linkedSignal(() => this.filter());
  /** Who has opened a choice may apply it, whatever he chose. */
  readonly filterchanged = signal(false);

  readonly types = ['subject_exam', 'activity_exam'];
  readonly modes = ['subject_exam', 'subject_skill_exam', 'derived_exam', 'subject_attribute_exam'];
  readonly wordFor = wordFor;
  readonly closeIcon = close;

  choose(part: Partial<ExamFilter>): void {
    this.choice.update((choice) => ({ ...choice, ...part }));
  }

  clear(): void {
    this.choice.set(this.filter());
    this.filterchanged.set(false);
  }
}
