import { inject, injectAsync, Service } from '@angular/core';
import { Router } from '@angular/router';
import type { AlertOptions, ToastOptions } from '@ionic/core/components';
import { defer, finalize, MonoTypeOperatorFunction } from 'rxjs';
import { Texts } from '../texts/texts.service';
import { allAnswered, isSending } from './sent';

export type ToastLook = Pick<ToastOptions, 'position' | 'color' | 'duration'>;

interface Question {
  header: string;
  message: string;
  confirm: string;
  cancel: string;
}

/** What was ticked in an alert. */
interface Answers {
  values?: unknown;
}

interface Offer<Value> {
  /** A text, or its key; so are the names of the options and the words on the buttons. */
  header?: string;
  options: readonly { value: Value; name: string }[];
  cancel?: string;
}

interface Choice<Value> extends Offer<Value> {
  header: string;
  /** What is chosen so far. */
  value?: Value;
  confirm?: string;
}

/** How every screen talks back to the user: toasts, alerts and one loader for all that is under way. */
@Service()
export class CommonService {
  private readonly texts = inject(Texts);
  private readonly router = inject(Router);

  // Overlays are a third of what the start would have to load; their code comes with the first one.
  private readonly toasts = injectAsync(() =>
    import('@ionic/angular/toast-controller').then((m) => m.ToastController),
  );
  private readonly alerts = injectAsync(() =>
    import('@ionic/angular/alert-controller').then((m) => m.AlertController),
  );
  private readonly sheets = injectAsync(() =>
    import('@ionic/angular/action-sheet-controller').then((m) => m.ActionSheetController),
  );
  private readonly loaders = injectAsync(() =>
    import('@ionic/angular/loading-controller').then((m) => m.LoadingController),
  );

  private lastToast = { message: '', at: 0 };
  private toastLatest?: HTMLIonToastElement;
  private asking = false;
  /** A message for each operation under way, oldest first. */
  private loaderMsgs: string[] = [];
  private loaderLatest?: HTMLIonLoadingElement;
  private loaderChange: Promise<void> = Promise.resolve();

  /** At the top, unless told otherwise: `presentToast(key, 2000, { position: 'bottom', color: 'success' })`. */
  async presentToast(key: string, duration: number, look?: ToastLook): Promise<void> {
    await this.showToast(this.texts.get(key), duration, look);
  }

  /** For texts that count: the dictionary's text takes the value as `key`. */
  async presentCustomToast(key: string, value: unknown, duration: number): Promise<void> {
    await this.showToast(this.texts.get(key, { key: value }), duration);
  }

  /** What it says has been acted upon. */
  closeToast(): void {
    void this.toastLatest?.dismiss();
    // The same may have to be said again at once.
    this.lastToast.message = '';
  }

  /**
   * "Session expired" shows the text `errors.session_expired` above one button. What the server says
   * may follow as plain text: `presentAlert('Error', reply.description, reply.reasons)`. Where it
   * sends markup, `plainText()` takes the words out.
   */
  async presentAlert(
    text: string,
    message?: string | null,
    reasons?: string[] | null,
  ): Promise<void> {
    const alert = await (
      await this.alerts()
    ).create({
      header: this.texts.get(keyOf('errors', text), null, this.texts.get(text)),
      message: [message, ...(reasons ?? []).map((reason) => `• ${reason}`)].join('\n').trim(),
      buttons: [this.texts.get('alert.btn_ok', null, 'OK')],
    });
    await alert.present();
  }

  /**
   * Asks before something that can't be undone. Takes keys of texts. Who leaves the page answers no,
   * and so does a second tap while the question is open.
   */
  async confirm(question: Question): Promise<boolean> {
    return (await this.ask(question)) === 'confirm';
  }

  /** Tells which of two buttons was tapped: nothing for a tap beside them, or the phone's way back. */
  async ask(question: Question): Promise<'confirm' | 'cancel' | undefined> {
    const { role } = await this.present({
      header: this.texts.get(question.header),
      message: this.texts.get(question.message),
      buttons: [
        { text: this.texts.get(question.confirm), role: 'confirm' },
        { text: this.texts.get(question.cancel), role: 'cancel' },
      ],
    });
    return role === 'confirm' || role === 'cancel' ? role : undefined;
  }

  /**
   * Lets the user choose one of a few options:
   * `const code = await this.common.choose({ header: 'dialog.select_language', options, value: current })`.
   * Who cancels, leaves the page or picks none answers nothing, and so does a second tap.
   */
  async choose<Value>({
    header,
    options,
    value: chosen,
    confirm = 'button.ok',
    cancel = 'button.cancel',
  }: Choice<Value>): Promise<Value | undefined> {
    const { role, data } = await this.present({
      header: this.texts.get(header),
      inputs: options.map(({ value, name }) => ({
        type: 'radio',
        label: this.texts.get(name),
        value,
        checked: value === chosen,
      })),
      buttons: [
        { text: this.texts.get(cancel), role: 'cancel' },
        { text: this.texts.get(confirm), role: 'confirm' },
      ],
    });
    return role === 'confirm' ? (data?.values as Value | undefined) : undefined;
  }

  /** The same for options of which the tap itself decides: they rise from the lower edge, without "OK". */
  async offer<Value>({ header, options, cancel }: Offer<Value>): Promise<Value | undefined> {
    return this.once(async () => {
      const sheet = await (
        await this.sheets()
      ).create({
        header: header && this.texts.get(header),
        buttons: [
          ...options.map(({ value: data, name }) => ({ text: this.texts.get(name), data })),
          ...(cancel ? [{ text: this.texts.get(cancel), role: 'cancel' }] : []),
        ],
      });
      await sheet.present();
      return (await sheet.onDidDismiss<Value>()).data;
    });
  }

  private async present(question: AlertOptions): Promise<{ role?: string; data?: Answers }> {
    const answer = await this.once(async () => {
      const alert = await (await this.alerts()).create({ cssClass: 'question', ...question });
      await alert.present();
      return alert.onDidDismiss<Answers>();
    });
    return answer ?? {};
  }

  /** One question at a time, which closes when another page opens. */
  private async once<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
    if (this.asking) return undefined;
    this.asking = true;
    try {
      return await ask();
    } finally {
      this.asking = false;
    }
  }

  /**
   * Asks before something unsaved gets lost; true at once where nothing would. `<page-header
   * [unsaved]="changed()">` asks at the way back. A change of day inside a page does it by itself,
   * `if (await this.common.mayDiscard(this.changed)) this.day.set(day)`, and so does a modal:
   * `[canDismiss]="mayClose"` with `mayClose = () => this.common.mayDiscard(this.changed)`. Without
   * an argument, it is about all that is open: what holds something unsaved has the class `unsaved`.
   */
  async mayDiscard(
    changed: () => boolean = () => !!document.querySelector('.unsaved'),
  ): Promise<boolean> {
    if (!(await this.isUnsaved(changed))) return true;
    return this.confirm({
      header: 'alert.discard_changes',
      message: '',
      confirm: 'button.discard',
      cancel: 'button.cancel',
    });
  }

  /** The answer to "Discard changes ?" if that question is open. A push can be tapped meanwhile. */
  async answerToDiscard(): Promise<boolean | undefined> {
    const header = this.texts.get('alert.discard_changes');
    const questions = document.querySelectorAll<HTMLIonAlertElement>('ion-alert.question');
    const open = [...questions].find((question) => question.header === header);
    return open && (await open.onDidDismiss()).role === 'confirm';
  }

  /** Whether something has changed that nothing under way will have saved in a moment. */
  async isUnsaved(changed: () => boolean): Promise<boolean> {
    const page = this.router.lastSuccessfulNavigation();
    while (changed() && isSending()) {
      await allAnswered();
      // Once all is saved, many pages leave by themselves, just as they stand.
      const isLeft = this.router.currentNavigation() ?? this.router.lastSuccessfulNavigation();
      if (isLeft !== page) return false;
    }
    return changed();
  }

  /**
   * Shows the loader while a request runs, and takes its message away however the request ends:
   * `request.pipe(this.common.whileLoading('Loading students'))` shows `loader.loading_students`.
   */
  whileLoading<Reply>(text: string): MonoTypeOperatorFunction<Reply> {
    return (request) =>
      defer(() => {
        this.presentLoading(text);
        return request.pipe(finalize(() => void this.dismissloading()));
      });
  }

  /** Prefer `whileLoading`, which can't be forgotten to end. */
  presentLoading(text: string): void {
    this.loaderMsgs.push(this.texts.get(keyOf('loader', text), null, text));
    this.updateLoader();
  }

  /** The oldest message goes, whoever ends; the loader shows the newest, and closes with the last one. */
  async dismissloading(): Promise<void> {
    this.loaderMsgs.shift();
    // Else it takes the cursor out of the field where the user goes on, when it closes.
    if (this.loaderLatest && !this.loaderMsgs.length) this.loaderLatest.keyboardClose = false;
    // Requests that follow each other share one loader instead of making it flicker.
    await this.timeout(100);
    this.updateLoader();
  }

  timeout(milliseconds: number): Promise<void> {
    return new Promise((resolve) => setTimeout(resolve, milliseconds));
  }

  /** Switches the colours; the styles follow the attribute. */
  darkmode(on: boolean): void {
    document.body.setAttribute('color-theme', on ? 'dark' : 'light');
  }

  private async showToast(message: string, duration: number, look?: ToastLook): Promise<void> {
    // Requests that fail together say so once.
    const { message: previous, at } = this.lastToast;
    if (message === previous && Date.now() - at < 1000) return;
    this.lastToast = { message, at: Date.now() };
    const toast = await (
      await this.toasts()
    ).create({ message, duration, position: 'top', ...look });
    // One above the other, neither could be read.
    void this.toastLatest?.dismiss();
    this.toastLatest = toast;
    await toast.present();
  }

  /** Brings the loader in line with the messages; one change at a time, as opening takes a while. */
  private updateLoader(): void {
    this.loaderChange = this.loaderChange
      .then(async () => {
        const newest = this.loaderMsgs.at(-1);
        if (newest === undefined) {
          await this.loaderLatest?.dismiss();
          this.loaderLatest = undefined;
        } else if (this.loaderLatest) {
          this.loaderLatest.message = newest;
        } else {
          // What is done in a moment needs no loader: it would only flash.
          await this.timeout(400);
          const message = this.loaderMsgs.at(-1);
          if (message === undefined) return;
          const loader = await (await this.loaders()).create({ message });
          // Two boxes that close together leave the page behind them hidden from screen readers.
          Object.assign(loader, { focusTrap: false });
          // Making it takes a moment too, and to open now would take the cursor away as well.
          if (!this.loaderMsgs.length) return loader.remove();
          this.loaderLatest = loader;
          await loader.present();
        }
      })
      // A loader that failed to open must not keep the later ones from closing.
      .catch((error: unknown) => console.error('Loader:', error));
  }
}

const keyOf = (group: string, text: string) =>
  `${group}.${text.toLowerCase().replaceAll(' ', '_')}`;
