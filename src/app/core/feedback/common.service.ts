import { inject, injectAsync, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import type { AlertOptions, ToastOptions } from '@ionic/core/components';
import {
  defer,
  filter,
  finalize,
  merge,
  MonoTypeOperatorFunction,
  Subject,
  Subscription,
} from 'rxjs';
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

/** The options that the user has selected in an alert. */
interface Answers {
  values?: unknown;
}

interface Offer<Value> {
  /** A text or its key, like the names of the options and the texts of the buttons. */
  header?: string;
  options: readonly { value: Value; name: string }[];
  cancel?: string;
}

interface Choice<Value> extends Offer<Value> {
  header: string;
  /** The current choice. */
  value?: Value;
  confirm?: string;
}

/**
 * Shows toasts, alerts, questions and the loader, which all requests in flight share. For example,
 * `void this.common.presentToast('toast.copied', 2000)`. For a failed request, use `Failures`.
 */
@Service()
export class CommonService {
  private readonly texts = inject(Texts);
  private readonly router = inject(Router);
  private readonly inFlight = inject(InFlight);

  // The code for overlays is large: a third of what the app would load at its start. It loads with the
  // first overlay instead.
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
  private isAsking = false;
  /** The answer of `mayDiscard` while the user is being asked. A push can be tapped meanwhile. */
  discardAnswer?: Promise<boolean>;
  /** A message for each request in flight, oldest first. */
  private loaderMsgs: string[] = [];
  private loaderLatest?: HTMLIonLoadingElement;
  /** Emits when the user leaves a page without waiting for its request. */
  private readonly stopWaiting = new Subject<void>();
  private loaderChange: Promise<void> = Promise.resolve();

  /**
   * Shows a text by its key, at the top unless `look` says otherwise:
   * `{ position: 'bottom', color: 'success' }`.
   */
  async presentToast(key: string, duration: number, look?: ToastLook): Promise<void> {
    await this.showToast(this.texts.get(key), duration, look);
  }

  /** Shows a text that contains a value. The value replaces `key` in the text. */
  async presentCustomToast(key: string, value: unknown, duration: number): Promise<void> {
    await this.showToast(this.texts.get(key, { key: value }), duration);
  }

  /** Closes the toast, for example because the user tries again. */
  closeToast(): void {
    void this.toastLatest?.dismiss();
    // The same text must be able to appear again at once.
    this.lastToast.message = '';
  }

  /** Whether a toast is open that has appeared since the user's last tap. */
  isToastNew(): boolean {
    const { message, at, duration } = this.lastToast;
    return !!message && at > lastInput.actedAt && performance.now() - at < duration;
  }

  /**
   * Shows a message with an OK button. For "Session expired", the title is the text `errors.session_expired`.
   * The server's message and its reasons can follow as plain text:
   * `presentAlert('Error', reply.description, reply.reasons)`. Convert HTML with `plainText()`.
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
   * Asks before an action that can't be undone: `if (await this.common.confirm(question)) …`. The question
   * consists of texts or their keys. Returns false if the user cancels or leaves the page, and for a second
   * tap while the question is open.
   */
  async confirm(question: Question): Promise<boolean> {
    return (await this.ask(question)) === 'confirm';
  }

  /**
   * Like `confirm`, but returns which of the two buttons the user has tapped. Returns undefined if the user
   * taps beside the question or goes back. When `until` resolves, the question closes, with undefined too.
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
   * Returns undefined if the user cancels, leaves the page or selects no option, and for a second tap.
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

  /** Like `choose`, but the tap on an option is the choice. The options open at the bottom, without "OK". */
  async offer<Value>({ header, options, cancel }: Offer<Value>): Promise<Value | undefined> {
    return this.unlessAsking(async () => {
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
    const answer = await this.unlessAsking(async () => {
      const alert = await (await this.alerts()).create({ cssClass: 'question', ...question });
      await alert.present();
      void until?.then(() => alert.dismiss());
      return alert.onDidDismiss<Answers>();
    });
    return answer ?? {};
  }

  /** Asks a question, or returns undefined if another question is open. */
  private async unlessAsking<Answer>(ask: () => Promise<Answer>): Promise<Answer | undefined> {
    if (this.isAsking) return undefined;
    this.isAsking = true;
    try {
      return await ask();
    } finally {
      this.isAsking = false;
    }
  }

  /**
   * Asks "Discard changes ?" before unsaved input gets lost. Returns true at once if there is none. When the
   * user goes back, `<page-header [unsaved]="changed()">` asks. Call `mayDiscard` yourself before a change of
   * day, `if (await this.common.mayDiscard(this.changed)) this.day.set(day)`, and before a modal closes:
   * `[canDismiss]="mayClose"` with `mayClose = askOnce(() => this.common.mayDiscard(this.changed))`. Without
   * an argument, it checks all open pages for elements with the class `unsaved`.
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
   * Decides what happens when the user leaves a page, or a part of it, with `changed` input. If the page has
   * just sent its input, this waits a second for the reply, then asks whether to leave without it. Returns
   * "ask" if there is unsaved input, and "stay" if the user stays or the input could not be sent.
   */
  async whenSent(changed: () => boolean): Promise<'leave' | 'stay' | 'ask'> {
    const sent = changed() ? this.inFlight.ofThisPage() : undefined;
    if (sent) {
      const navigation = latestNavigation(this.router);
      const hasReply = await Promise.race([sent.then(() => true), this.timeout(1000)]);
      if (!hasReply && (await this.ask(LEAVE_WHILE_SENDING, sent)) === 'confirm') {
        this.stopWaiting.next();
        return 'leave';
      }
      // False if the request has failed, and while it is still in flight.
      const hasSucceeded = await Promise.race([sent, Promise.resolve(false)]);
      const hasNavigated = latestNavigation(this.router) !== navigation;
      // Without a connection, the offline page may have covered this one.
      if (!hasSucceeded && (!hasReply || hasNavigated)) return 'stay';
      // Many pages close themselves after saving, and still hold their input then.
      if (hasNavigated) return 'leave';
    }
    return changed() ? 'ask' : 'leave';
  }

  /**
   * Shows the loader while a request is in flight, and closes it even if the request fails:
   * `request.pipe(this.common.whileLoading('Loading students'))` shows `loader.loading_students`. It also
   * closes if another page opens during the request, because it would cover that page.
   */
  whileLoading<Reply>(text: string): MonoTypeOperatorFunction<Reply> {
    return (request) =>
      defer(() => {
        this.presentLoading(text);
        const loader = new Subscription(() => void this.dismissloading());
        // The page that sends the request may still be opening.
        const navigation = latestNavigation(this.router)?.id;
        const otherPage = this.router.events.pipe(
          filter((event) => event instanceof NavigationEnd && event.id !== navigation),
        );
        loader.add(merge(this.stopWaiting, otherPage).subscribe(() => loader.unsubscribe()));
        return request.pipe(finalize(() => loader.unsubscribe()));
      });
  }

  /** Opens the loader until `dismissloading`. Prefer `whileLoading`, which closes it by itself. */
  presentLoading(text: string): void {
    this.loaderMsgs.push(this.texts.get(keyOf('loader', text), null, text));
    this.updateLoader();
  }

  /** Removes the oldest message. The loader shows the newest one, and closes after the last one. */
  async dismissloading(): Promise<void> {
    this.loaderMsgs.shift();
    // When the loader closes, it must not take the focus from the field in which the user types.
    if (this.loaderLatest && !this.loaderMsgs.length) this.loaderLatest.keyboardClose = false;
    // If another request follows at once, the loader stays open. Otherwise it would flicker.
    await this.timeout(100);
    this.updateLoader();
  }

  timeout(milliseconds: number): Promise<void> {
    return new Promise((resolve) => setTimeout(resolve, milliseconds));
  }

  /** Switches between dark and light mode. The styles depend on this attribute. */
  darkmode(on: boolean): void {
    document.body.setAttribute('color-theme', on ? 'dark' : 'light');
  }

  private async showToast(message: string, duration: number, look?: ToastLook): Promise<void> {
    // If several requests fail together, show their toast only once.
    const { message: previous, at } = this.lastToast;
    if (message === previous && performance.now() - at < 1000) return;
    this.lastToast = { message, at: performance.now(), duration };
    const toast = await (
      await this.toasts()
    ).create({ message, duration, position: 'top', ...look });
    // Two toasts on top of each other would be unreadable.
    void this.toastLatest?.dismiss();
    this.toastLatest = toast;
    await toast.present();
  }

  /** Opens, updates or closes the loader to match the messages. Runs one change after the other. */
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
          // For a quick request, a loader would only flash.
          await this.timeout(400);
          const message = this.loaderMsgs.at(-1);
          if (message === undefined) return;
          const loader = await (await this.loaders()).create({ message });
          // If a loader and a modal close together, the UI kit leaves the page hidden from screen readers.
          // Without a focus trap, the loader doesn't hide the page.
          Object.assign(loader, { focusTrap: false });
          // The request may have ended meanwhile. Opening the loader now would take the focus from a field.
          if (!this.loaderMsgs.length) return loader.remove();
          this.loaderLatest = loader;
          await loader.present();
        }
      })
      // After a loader failed to open, the next ones must still open and close.
      .catch((error: unknown) => console.error('Loader:', error));
  }
}

/** Changes as soon as another page starts to open. */
export const latestNavigation = (router: Router) =>
  router.currentNavigation() ?? router.lastSuccessfulNavigation();

const keyOf = (group: string, text: string) =>
  `${group}.${text.toLowerCase().replaceAll(' ', '_')}`;
