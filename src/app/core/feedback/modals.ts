import { ElementRef, inject, InputSignal, Service, Type } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { holdTaps } from './one-tap';

/**
 * Closes the modal from the component inside, which has a field `readonly dialog = new Dialog<Person>()`.
 * `dialog.close(person)` returns an answer, `dialog.close()` returns none.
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

/**
 * For `canDismiss` of a modal. If the user tries to close it several times, the UI kit calls `canDismiss` again
 * after the first answer. This returns the same answer then, so that the user is asked only once.
 */
export function askOnce(ask: () => Promise<boolean>): () => Promise<boolean> {
  let answer: Promise<boolean> | undefined;
  return () => (answer ??= ask().finally(() => setTimeout(() => (answer = undefined))));
}

interface Look {
  cssClass?: string;
  /** The name for screen readers, if the modal has no heading. */
  name?: string;
  /** If false, a tap beside the modal doesn't close it. */
  backdropDismiss?: boolean;
}

/**
 * Opens a component in a modal above the page, and waits for the answer:
 * `const person = await this.modals.ask(ChoosePersonPage, { group: this.group() })`. The component closes
 * the modal with a `Dialog`. Returns undefined if the user closes the modal or opens another page, and for a
 * second tap while the modal opens. To choose from a few options, use `CommonService.choose`.
 */
@Service()
export class Modals {
  /** Not injected, because the app starts without this controller: see `provideIonic`. */
  private readonly controller = new ModalController();
  private isOpening = false;

  async ask<Component>(
    component: Type<Component>,
    inputs: InputsOf<Component> = {},
    { name, ...look }: Look = {},
  ): Promise<AnswerOf<Component> | undefined> {
    if (this.isOpening) return undefined;
    this.isOpening = true;
    holdTaps();
    try {
      const modal = await this.controller.create({ component, componentProps: inputs, ...look });
      modal.addEventListener('ionModalWillPresent', () => nameByHeading(modal, name));
      await modal.present();
      this.isOpening = false;
      return (await modal.onDidDismiss<AnswerOf<Component>>()).data;
    } finally {
      this.isOpening = false;
    }
  }
}

function nameByHeading(modal: HTMLIonModalElement, fallback = ''): void {
  const heading = modal.querySelector('ion-title, h1, h2')?.textContent?.trim();
  const dialog = modal.shadowRoot?.querySelector('[role="dialog"]');
  dialog?.setAttribute('aria-label', heading || fallback);
}
