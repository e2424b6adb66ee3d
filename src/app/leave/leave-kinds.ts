import { Component, computed, inject, model } from '@angular/core';
import { IonActionSheet } from '@ionic/angular/ion-action-sheet';
import { NavController } from '@ionic/angular/nav-controller';
import { Texts } from '../core/texts/texts.service';
import { TranslatorPipe } from '../core/texts/translator.pipe';

/** Asks whether half a day, a day or several are wanted, and opens the application: `<leave-kinds [(open)]="applying" />`. */
@Component({
  selector: 'leave-kinds',
  imports: [IonActionSheet, TranslatorPipe],
  template: `
    <ion-action-sheet
      [isOpen]="open()"
      [header]="'my_leave.action_sheet_title' | translator"
      [buttons]="kinds()"
      (didDismiss)="apply($event.detail.data)"
    />
  `,
})
export class LeaveKinds {
  private readonly navigation = inject(NavController);
  private readonly texts = inject(Texts);

  readonly open = model(false);
  readonly kinds = computed(() => [
    { text: this.texts.get('button.half_day'), data: 'half' },
    { text: this.texts.get('button.full_day'), data: 'full' },
    { text: this.texts.get('button.multiple_days'), data: 'multiple' },
  ]);

  async apply(kind?: string): Promise<void> {
    this.open.set(false);
    if (kind) await this.navigation.navigateForward(['/apply-leave', kind]);
  }
}
