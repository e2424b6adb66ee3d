import { Component, input, model, viewChild } from '@angular/core';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';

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
      [attr.aria-label]="name() || placeholder()"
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

  setFocus(): Promise<void> {
    return this.bar().setFocus();
  }
}
