/*
 * Lets the user fill in or edit one companion in a dialog. `form` starts with the values of
 * `visitorDetail` or with empty ones, and the inputs are tied to it by their `entry` names.
 * Submitting runs `addvisitor`, which closes the dialog with a new object once the check succeeds.
 * The caller has to put that object in place of the old one.
 */
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonButtons } from '@ionic/angular/ion-buttons';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonInput } from '@ionic/angular/ion-input';
import { IonTitle } from '@ionic/angular/ion-title';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { Dialog } from '../../core/feedback/modals';
import { Texts } from '../../core/texts/texts.service';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { Entry, PlainForm } from '../../core/ui/plain-form';
import { digitsOf, messageFor, NOT_DIGITS, textFault } from '../forms/rows';

/** A person who comes with the visitor. */
export interface AdditionalVisitor {
  /**
   * These names are also the `entry` names in the template and the keys of the error messages, so
   * a change here must be made in all three places.
   */
  visitor_name: string;
  visitor_contact_no: string;
}

/** Asks for another visitor. Closes with their name and number, or with undefined if cancelled. */
@Component({
  selector: 'page-add-visitor',
  host: { '[class.unsaved]': 'form.changed()' },
  imports: [
    Entry,
    IonButton,
    IonButtons,
    IonContent,
    IonHeader,
    IonInput,
    IonTitle,
    IonToolbar,
    TranslatorPipe,
  ],
  template: `
    <ion-header>
      <ion-toolbar>
        <ion-title>{{ 'add_visitor.add_more_visitor' | translator }}</ion-title>
        <ion-buttons slot="end">
          <ion-button (click)="dialog.close()">{{ 'add_visitor.close' | translator }}</ion-button>
        </ion-buttons>
      </ion-toolbar>
    </ion-header>
    <ion-content class="ion-padding">
      <form novalidate (submit)="$event.preventDefault(); addvisitor()">
        <ion-input
          entry="visitor_name"
          [of]="form"
          labelPlacement="stacked"
          [label]="'add_visitor.name' | translator"
        />
        <ion-input
          entry="visitor_contact_no"
          [of]="form"
          type="tel"
          labelPlacement="stacked"
          [label]="'add_visitor.mobile_number' | translator"
        />
        <ion-button type="submit" expand="block">
          {{ 'button.proceed' | translator }}
        </ion-button>
      </form>
    </ion-content>
  `,
})
export class AddVisitorPage {
  readonly dialog = new Dialog<AdditionalVisitor>();
  /** The visitor to edit. Undefined for a new one. */
  readonly visitorDetail = input<AdditionalVisitor>();

  private readonly texts = inject(Texts);
  /**
   * The start values come from a function because an input has no value yet while the fields of
   * the class are being set.
   */
  protected readonly form = new PlainForm<AdditionalVisitor>(
    () => this.visitorDetail() ?? { visitor_name: '', visitor_contact_no: '' },
    ({ visitor_name, visitor_contact_no }) => {
      // The rules apply to the converted number, not to the typed text. `addvisitor` converts it
      // the same way, so the caller gets exactly what was checked.
      const number = digitsOf(visitor_contact_no);
      // The length is tested first, and only a number without a length fault is tested for digits.
      // For example, `12345abcde` has ten characters and is caught only by the second test.
      const fault =
        textFault(number, { min: 10, max: 10 }) ?? (/^\d+$/.test(number) ? undefined : NOT_DIGITS);
      return {
        visitor_name: messageFor(this.texts, textFault(visitor_name), 'add_visitor.name'),
        visitor_contact_no: messageFor(this.texts, fault, 'add_visitor.mobile_number'),
      };
    },
    () => true,
  );

  protected addvisitor(): void {
    const { visitor_name, visitor_contact_no } = this.form.values();
    // If the check fails, the dialog stays open.
    if (this.form.check())
      this.dialog.close({ visitor_name, visitor_contact_no: digitsOf(visitor_contact_no) });
  }
}
