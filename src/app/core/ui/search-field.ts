import { afterRenderEffect, Component, inject, input, model, viewChild } from '@angular/core';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { Texts } from '../texts/texts.service';

/**
 * Narrows what stands below as the user types: `<search-field [placeholder]="'students.search' |
 * translator" [(text)]="key" />`. For screen readers it is called what its placeholder says.
 */
@Component({
  selector: 'search-field',
  imports: [IonSearchbar],
  template: `
    <ion-searchbar
      [placeholder]="placeholder()"
      [value]="text()"
      (ionInput)="text.set($event.detail.value ?? '')"
    />
  `,
  styles: ':host { display: contents }',
})
export class SearchField {
  readonly text = model('');
  readonly placeholder = input.required<string>();
  /** Where the placeholder is too short to be one. */
  readonly name = input('');
  private readonly bar = viewChild.required(IonSearchbar);
  private readonly texts = inject(Texts);

  constructor() {
    afterRenderEffect(() => {
      void this.call(this.name() || this.placeholder(), this.texts.get('calendar.clear'));
    });
  }

  setFocus(): Promise<void> {
    return this.bar().setFocus();
  }

  /** The kit has names of its own for the field and its button, in English. */
  private async call(field: string, button: string): Promise<void> {
    const input = await this.bar().getInputElement();
    input.ariaLabel = field;
    input.parentElement!.querySelector('.searchbar-clear-button')!.ariaLabel = button;
  }
}
