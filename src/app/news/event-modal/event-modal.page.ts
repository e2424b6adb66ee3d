import { Component, computed, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { Dialog } from '../../core/feedback/modals';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ServerMarkup } from '../../core/ui/server-markup';
import { CalendarEventData } from '../events/calendar';

addIcons({ close });

/** The details of an event, in a dialog above the calendar. */
@Component({
  selector: 'page-event-modal',
  imports: [CustomDateFormatPipe, IonButton, IonIcon, JoinedPipe, ServerMarkup, TranslatorPipe],
  templateUrl: './event-modal.page.html',
  styleUrl: './event-modal.page.css',
})
export class EventModalPage {
  readonly dialog = new Dialog();

  readonly event = input<CalendarEventData>();
  readonly data = computed(() => this.event()?.data);
  readonly isExam = computed(() => this.data()?.eventType === 'exams');
  readonly isSingleDay = computed(() => {
    const { startDate, endDate } = this.data() ?? {};
    return !endDate || dayOf(startDate) === dayOf(endDate);
  });
}

const dayOf = (date?: string) => date?.split('T')[0];
