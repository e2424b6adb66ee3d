import {
  Component,
  computed,
  ElementRef,
  inject,
  linkedSignal,
  signal,
  viewChildren,
} from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonList } from '@ionic/angular/ion-list';
import { IonListHeader } from '@ionic/angular/ion-list-header';
import { IonToggle } from '@ionic/angular/ion-toggle';
import { catchError, EMPTY, map, tap } from 'rxjs';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { dayjs, dayText } from '../../core/dates/dates';
import { CommonService } from '../../core/feedback/common.service';
import { TRY_AGAIN_LATER } from '../../core/loading/failures.service';
import { assertSuccess, reasonOf } from '../../core/http/reply';
import { Submission } from '../../core/loading/submission';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { DatePicker } from '../../core/ui/date-picker';
import { LoadEnd } from '../../core/loading/load-end';
import { PageHeader } from '../../core/ui/page-header';
import { UserService } from '../../core/user/user.service';
import {
  editableSettings,
  featureSwitches,
  missingTimes,
  schemaOf,
  Settings,
  SettingsReply,
  settingsToSend,
  startValues,
  TIMES,
} from './preferences';

/** The user chooses when, and about which features, the school sends push notifications. */
@Component({
  selector: 'page-notification-preference',
  imports: [
    CustomDateFormatPipe,
    IonButton,
    IonContent,
    IonItem,
    IonLabel,
    IonList,
    IonListHeader,
    IonToggle,
    LoadEnd,
    PageHeader,
    TranslatorPipe,
  ],
  templateUrl: './notification-preference.page.html',
  styleUrl: './notification-preference.page.css',
})
export class NotificationPreferencePage {
  private readonly user = inject(UserService);
  private readonly common = inject(CommonService);
  private readonly dates = inject(DatePicker);

  readonly stored = rxResource({
    stream: () =>
      this.user.getUserSettings().pipe(
        map((reply) => assertSuccess(reply as SettingsReply)),
        map((reply) => ({ ...reply, schema: schemaOf(reply) })),
        tap({ error: (error) => this.showToast(reasonOf(error) ?? TRY_AGAIN_LATER) }),
      ),
  });
  readonly schema = computed(() => (this.stored.hasValue() ? this.stored.value().schema : {}));
  readonly settings = linkedSignal<Settings>(() =>
    this.stored.hasValue() ? startValues(this.stored.value(), dayText(new Date())) : {},
  );
  readonly editable = computed(() => editableSettings(this.schema(), this.settings()));
  readonly missing = computed(() => missingTimes(this.settings(), this.editable()));
  readonly features = computed(() => featureSwitches(this.schema(), this.settings()));

  readonly submission = new Submission();
  readonly changed = signal(false);
  /** The times that show an error while they are missing. */
  readonly touched = signal<string[]>([]);
  private readonly timeRows = viewChildren<string, ElementRef<HTMLElement>>('timeRow', {
    read: ElementRef,
  });
  readonly times = [
    { name: 'dnd_start_time', label: 'notification_preference.start_time' },
    { name: 'dnd_end_time', label: 'notification_preference.end_time' },
  ];

  timeOf(name: string): string {
    return this.settings()[name] as string;
  }

  change(name: string, value: Settings[string]): void {
    this.settings.update((settings) => ({ ...settings, [name]: value }));
    this.changed.set(true);
  }

  changeFeature(name: string, isOn: boolean): void {
    const features = this.settings()['feature_settings'] as object;
    this.change('feature_settings', { ...features, [name]: isOn });
  }

  async chooseTime(name: string, title: string): Promise<void> {
    const chosen = dayjs(this.timeOf(name) || undefined);
    const time = await this.dates.pick({ kind: 'time', value: chosen.format('HH:mm'), title });
    if (time) {
      // The picker returns local time.
      const moment = new Date(`${dayText(chosen)}T${time}`);
      this.change(name, `${moment.toISOString().slice(0, 19)}Z`);
    }
    this.touched.update((touched) => [...touched, name]);
  }

  updateNotificationSettings(): void {
    this.touched.set(TIMES);
    const [missing] = this.missing();
    if (missing) {
      // If the error is outside the visible part of the page, the user doesn't see why nothing is saved.
      const row = this.timeRows()[TIMES.indexOf(missing)].nativeElement;
      return row.scrollIntoView({ block: 'center', behavior: 'smooth' });
    }
    const sent = this.settings();
    const request = this.user.updateUserSettings(settingsToSend(sent, this.editable())).pipe(
      map(assertSuccess),
      catchError((error) => {
        this.showToast(reasonOf(error) ?? 'notification_preference.failed_to_update_the_settings');
        return EMPTY;
      }),
    );
    this.submission.send(request, { loader: 'loading' }).subscribe(() => {
      // The user may have changed another setting before the reply.
      this.changed.set(this.settings() !== sent);
      this.showToast('notification_preference.settings_updated');
    });
  }

  private showToast(text: string): void {
    void this.common.presentToast(text, 2000);
  }
}

const NotificationPreferencePageModule: Routes = [
  { path: '', component: NotificationPreferencePage },
];

export default NotificationPreferencePageModule;
