import { inject, injectAsync, Service } from '@angular/core';
import { Router } from '@angular/router';
import type { AlertOptions, ToastOptions } from '@ionic/core/components';
import { defer, finalize, MonoTypeOperatorFunction } from 'rxjs';
import { Texts } from '../texts/texts.service';
import { InFlight } from './in-flight';
import { lastInput } from './last-input';

export type ToastLook = Pick<ToastOptions, 'position' | 'color' | 'duration'>;

interface Question {
  header: string;
  message: string;
  confirm: string;
  cancel: string;
}

const DISCARD: Question = {
  header: 'alert.discard_changes',
  message: '',
  confirm: 'button.discard',
  cancel: 'button.cancel',
};

const LEAVE_WHILE_SENDING: Question = {
  header: 'alert.still_being_sent',
  message: '',
  confirm: 'button.leave',
  cancel: 'button.cancel',
};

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
  private readonly inFlight = inject(InFlight);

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

  private lastToast = { message: '', at: 0, duration: 0 };
  private toastLatest?: HTMLIonToastElement;
  private asking = false;
  /** The answer of `mayDiscard` while the user is being asked. A push can be tapped meanwhile. */
  discardAnswer?: Promise<boolean>;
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

  /** Whether a toast is open that has appeared since the user's last tap. */
  isToastNew(): boolean {
    const { message, at, duration } = this.lastToast;
    return !!message && at > lastInput.actedAt && performance.now() - at < duration;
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

  /**
   * Returns which of the two buttons was tapped; undefined if the user taps beside them or goes back,
   * or if `until` resolves first, which closes the question.
   */
  async ask(
    question: Question,
    until?: Promise<unknown>,
  ): Promise<'confirm' | 'cancel' | undefined> {
    const options: AlertOptions = {
      header: this.texts.get(question.header),
      message: this.texts.get(question.message),
      buttons: [
        { text: this.texts.get(question.cancel), role: 'cancel' },
        { text: this.texts.get(question.confirm), role: 'confirm' },
      ],
    };
    const { role } = await this.present(options, until);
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

  private async present(
    question: AlertOptions,
    until?: Promise<unknown>,
  ): Promise<{ role?: string; data?: Answers }> {
    const answer = await this.once(async () => {
      const alert = await (await this.alerts()).create({ cssClass: 'question', ...question });
      await alert.present();
      void until?.then(() => alert.dismiss());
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
   * Asks "Discard changes ?" before unsaved input gets lost; true at once if there is none. `<page-header
   * [unsaved]="changed()">` asks when the user goes back. A page calls it itself before a change of day,
   * `if (await this.common.mayDiscard(this.changed)) this.day.set(day)`, and so does a modal:
   * `[canDismiss]="mayClose"` with `mayClose = () => this.common.mayDiscard(this.changed)`. Without
   * an argument, it is about all open pages: an element with unsaved input has the class `unsaved`.
   */
  mayDiscard(
    changed: () => boolean = () => !!document.querySelector('.unsaved'),
  ): Promise<boolean> {
    const answer = this.whenSent(changed).then((next) =>
      next === 'ask' ? this.confirm(DISCARD) : next === 'leave',
    );
    this.discardAnswer = answer;
    return answer.finally(() => (this.discardAnswer = undefined));
  }

  /**
   * What to do when the user leaves a page, or a part of it, that holds `changed` input. If the page has
   * just sent its input, this waits a second for the answer, then asks whether to leave without it.
   * "ask": there is unsaved input. "stay": the user stays, or the input could not be sent.
   */
  async whenSent(changed: () => boolean): Promise<'leave' | 'stay' | 'ask'> {
    const sent = changed() ? this.inFlight.ofThisPage() : undefined;
    if (sent) {
      const navigation = latestNavigation(this.router);
      const isAnswered = await Promise.race([sent.then(() => true), this.timeout(1000)]);
      if (!isAnswered) {
        if ((await this.ask(LEAVE_WHILE_SENDING, sent)) === 'confirm') return 'leave';
        // False if the request has failed, and while it is still in flight.
        const hasSucceeded = await Promise.race([sent, Promise.resolve(false)]);
        if (!hasSucceeded) return 'stay';
      }
      // Many pages close themselves after saving, and still hold their input then.
      if (latestNavigation(this.router) !== navigation) return 'leave';
    }
    return changed() ? 'ask' : 'leave';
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
    if (message === previous && performance.now() - at < 1000) return;
    this.lastToast = { message, at: performance.now(), duration };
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

/** Changes as soon as another page starts to open. */
export const latestNavigation = (router: Router) =>
  router.currentNavigation() ?? router.lastSuccessfulNavigation();

const keyOf = (group: string, text: string) =>
  `${group}.${text.toLowerCase().replaceAll(' ', '_')}`;
