import { Component, inject, input, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonPopover } from '@ionic/angular/ion-popover';
import { NavController } from '@ionic/angular/nav-controller';
import { trash } from 'ionicons/icons';
import { map } from 'rxjs';
import { TopicBus } from '../../core/bus/topic-bus';
import { assertSuccess } from '../../core/http/reply';
import { Submission } from '../../core/loading/submission';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { DeletionKind, MessageService } from '../message.service';

/** The menu of the open conversation: `<delete-conversation-popover #options … />`, `options.open($event)`. */
@Component({
  selector: 'delete-conversation-popover',
  imports: [IonIcon, IonItem, IonLabel, IonPopover, TranslatorPipe],
  template: `
    <ion-popover [isOpen]="!!tap()" [event]="tap()" (didDismiss)="tap.set(undefined)">
      <ng-template>
        <ion-item button lines="none" [detail]="false" (click)="deleteConversation()">
          <ion-icon slot="start" [icon]="trash" aria-hidden="true" />
          <ion-label>{{ 'chat_box.delete_conversation' | translator }}</ion-label>
        </ion-item>
      </ng-template>
    </ion-popover>
  `,
})
export class DeleteConversationPopover {
  private readonly service = inject(MessageService);
  private readonly navigation = inject(NavController);
  private readonly bus = inject(TopicBus);
  private readonly submission = new Submission();

  readonly id = input.required<Id>();
  readonly recipientId = input.required<Id>();
  readonly messageType = input.required<DeletionKind>();
  protected readonly tap = signal<Event | undefined>(undefined);
  protected readonly trash = trash;

  open(tap: Event): void {
    this.tap.set(tap);
  }

  protected deleteConversation(): void {
    this.tap.set(undefined);
    this.submission
      .send(
        this.service
          .deleteThread(this.id(), this.recipientId(), this.messageType())
          .pipe(map(assertSuccess)),
        { loader: 'Deleting conversation' },
      )
      .subscribe(() => {
        this.bus.publish('message:deleted', this.id());
        void this.navigation.navigateBack('/tabs/messages');
      });
  }
}
