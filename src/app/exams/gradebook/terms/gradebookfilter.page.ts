import { Component, computed, input, linkedSignal, signal } from '@angular/core';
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
import { close } from 'ionicons/icons';
import { Dialog } from '../../../core/feedback/modals';
import { Id } from '../../../core/models/model';
import { TranslatorPipe } from '../../../core/texts/translator.pipe';
import { ExamFilter, Term, wordFor } from '../exam-groups';

/** An option for each kind of exam. The names are text keys. */
const options = (...kinds: string[]) =>
  kinds.map((value): { value: Id; name: string } => ({ value, name: wordFor(value) }));
const TYPES = options('subject_exam', 'activity_exam');
const MODES = options(
  'subject_exam',
  'subject_skill_exam',
  'derived_exam',
  'subject_attribute_exam',
);

/** The filter of the exam plan. Closes with the new filter, or with nothing if the user cancels. */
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
  templateUrl: './gradebookfilter.page.html',
})
export class GradebookfilterPage {
  readonly dialog = new Dialog<ExamFilter>();
  readonly terms = input<Term[]>([]);
  /** The current filter. */
  readonly filter = input.required<ExamFilter>();

  readonly choice = linkedSignal(() => this.filter());
  /** True after the user has opened a field, even if they chose the same value. */
  readonly filterchanged = signal(false);

  readonly fields = computed(() => {
    const terms = this.terms().map(({ id, name }) => ({ value: id, name }));
    return [
      { part: 'term' as const, label: 'gradebook_filter.term.name', options: terms },
      { part: 'type' as const, label: 'gradebook_filter.term.type', options: TYPES },
      { part: 'subtype' as const, label: 'gradebook_filter.term.mode', options: MODES },
    ].slice(0, this.choice().type === 'subject_exam' ? 3 : 2);
  });
  readonly closeIcon = close;

  choose(part: keyof ExamFilter, value: Id): void {
    this.choice.update((choice) => ({ ...choice, [part]: value }));
  }

  clear(): void {
    this.choice.set(this.filter());
    this.filterchanged.set(false);
  }
}
