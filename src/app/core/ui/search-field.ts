import { afterRenderEffect, Component, inject, input, model, viewChild } from '@angular/core';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { Texts } from '../texts/texts.service';

/**
 * A field to search a list. Its text changes while the user types, so the page can filter the list at once:
 * `<search-field [placeholder]="'students.search' | translator" [(text)]="key" />`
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
  /** The field's name for screen readers, if the placeholder isn't clear enough. */
  readonly name = input('');
  private readonly bar = viewChild.required(IonSearchbar);
  private readonly texts = inject(Texts);

  constructor() {
    afterRenderEffect(() => {
      void this.setNames(this.name() || this.placeholder(), this.texts.get('calendar.clear'));
    });
  }

  setFocus(): Promise<void> {
    return this.bar().setFocus();
  }

  /** Sets the names for screen readers. The UI kit has only English ones. */
  private async setNames(field: string, button: string): Promise<void> {
    const input = await this.bar().getInputElement();
    input.ariaLabel = field;
    input.parentElement!.querySelector('.searchbar-clear-button')!.ariaLabel = button;
  }
}
