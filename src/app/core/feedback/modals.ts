import { ElementRef, inject, InputSignal, Service, Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { holdTaps } from './one-tap';

/**
 * The modal around a component, which closes it with the answer, or with nothing:
 * `readonly dialog = new Dialog<Person>()`, then `dialog.close(person)`.
 */
export class Dialog<Answer = never> {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  close(answer?: Answer): void {
    void this.element.closest('ion-modal')?.dismiss(answer);
  }
}

type AnswerOf<Component> = Component extends { dialog: Dialog<infer Answer> } ? Answer : never;

type InputsOf<Component> = {
  [Name in keyof Component]?: Component[Name] extends InputSignal<infer Value> ? Value : never;
};

interface Look {
  cssClass?: string;
  /** For screen readers, where it has no heading. */
  name?: string;
  /** False: a tap beside it does not close it. */
  backdropDismiss?: boolean;
}

/**
 * Asks something above the page and waits for the answer:
 * `const person = await this.modals.ask(ChoosePersonPage, { group: this.group() })`.
 * Who closes it, or opens another page, answers nothing, and so does a second tap. For screen
 * readers it has the name of its heading. A few options to choose from need no component:
 * `CommonService.choose`.
 */
@Service()
export class Modals {
  /** The kit provides it to components alone. */
  private readonly controller = new ModalController();
  private opening = false;

  async ask<Component>(
    component: Type<Component>,
    inputs: InputsOf<Component> = {},
    { name, ...look }: Look = {},
  ): Promise<AnswerOf<Component> | undefined> {
    if (this.opening) return undefined;
    this.opening = true;
    holdTaps();
    try {
      const modal = await this.controller.create({ component, componentProps: inputs, ...look });
      modal.addEventListener('ionModalWillPresent', () => nameByHeading(modal, name));
      await modal.present();
      this.opening = false;
      return (await modal.onDidDismiss<AnswerOf<Component>>()).data;
    } finally {
      this.opening = false;
    }
  }
}

function nameByHeading(modal: HTMLIonModalElement, otherwise = ''): void {
  const heading = modal.querySelector('ion-title, h1, h2')?.textContent?.trim();
  const dialog = modal.shadowRoot?.querySelector('[role="dialog"]');
  dialog?.setAttribute('aria-label', heading || otherwise);
}
