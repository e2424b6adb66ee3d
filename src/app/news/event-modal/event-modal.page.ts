import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ModalController } from '@ionic/angular/modal-controller';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { CustomDateFormatPipe } from '../../core/dates/date-pipes';
import { JoinedPipe } from '../../core/filters/joined.pipe';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { ServerMarkup } from '../../core/ui/server-markup';
import { CalendarEventData } from '../events/calendar';

addIcons({ close });

/** One entry of the calendar, as a card above it. */
@Component({
  selector: 'page-event-modal',
  imports: [CustomDateFormatPipe, IonButton, IonIcon, JoinedPipe, ServerMarkup, TranslatorPipe],
  templateUrl: './event-modal.page.html',
  styleUrl: './event-modal.page.css',
  providers: [ModalController],
})
export class EventModalPage {
  private readonly modals = inject(ModalController);

  readonly event = input<CalendarEventData>();
  readonly data = computed(() => this.event()?.data);
  readonly isExam = computed(() => this.data()?.eventType === 'exams');
  readonly isSingleDay = computed(() => {
    const { startDate, endDate } = this.data() ?? {};
    return !endDate || dayOf(startDate) === dayOf(endDate);
  });

  dismiss(): void {
    void this.modals.dismiss();
  }
}

const dayOf = (date?: string) => date?.split('T')[0];
