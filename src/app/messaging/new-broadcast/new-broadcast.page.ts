/*
 * Loads the groups of one audience, lets the user select among them, and leads on to the members
 * of a group or to the form for the message. The loaded groups go into `MessageService`, and both
 * the visible list and the number of selected recipients are computed from there, not from the
 * result of the request. The type of the audience arrives in the page state and goes on to the
 * next pages in theirs. The routes at the end load those pages on demand.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { Router, Routes } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { chevronForward } from 'ionicons/icons';
import { tap } from 'rxjs';
import { latestNavigation } from '../../core/feedback/common.service';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { SendButton } from '../../core/loading/send-button';
import { Submission } from '../../core/loading/submission';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { SearchField } from '../../core/ui/search-field';
import { AUDIENCES } from '../audiences';
import { MessageService } from '../message.service';
import { RecipientType } from '../models';
import { filterByTitle, RecipientGroup } from '../recipient-group';
import { MultipleStateCheckboxComponent } from './multiple-state-checkbox';

/** Lets the user select the groups that a broadcast goes to. */
@Component({
  selector: 'page-new-broadcast',
  imports: [
    EmptyState,
    IonContent,
    IonFooter,
    IonIcon,
    IonToolbar,
    LoadEnd,
    MoreRows,
    MultipleStateCheckboxComponent,
    PageHeader,
    SearchField,
    SendButton,
    TranslatorPipe,
  ],
  templateUrl: './new-broadcast.page.html',
  styleUrl: '../selection.css',
})
export class NewBroadcastPage {
  readonly service = inject(MessageService);
  private readonly navigation = inject(NavController);
  private readonly router = inject(Router);

  readonly chevronForward = chevronForward;
  readonly broadcastType = pageState<{ recipients_type: RecipientType }>('recipients_type')
    .recipients_type;
  /**
   * The `tap` is what fills the list: it adds each loaded group to the service, where
   * `recipientGroups` reads them. Without it, the request would succeed and the page would still
   * have no groups to show.
   */
  readonly groups = load({
    stream: () =>
      AUDIENCES[this.broadcastType]
        .loadGroups(this.service)
        .pipe(tap((groups) => groups.forEach((group) => this.service.addRecipientGroup(group)))),
    forbidden: 'stay',
  });

  readonly filterKey = signal('');
  /**
   * The filter only limits what is visible. The number of selected recipients comes from the
   * service without the filter, so a selected group that the search hides still counts and still
   * allows the next step.
   */
  readonly recipientGroups = computed(() =>
    filterByTitle(this.service.getRecipientGroupArray(), this.filterKey()),
  );
  readonly totalSelectedRecipientCount = computed(() => this.service.getSelectedRecipientsCount());
  readonly submission = new Submission();

  constructor() {
    // The messages page has cleared the groups too, but a late reply for an old broadcast may have added new ones.
    this.service.clearAllRecipients();
  }

  /**
   * Only the id of the group travels in the state, not the group object with its members and
   * selection.
   */
  goToRecipeints({ groupId }: RecipientGroup): void {
    void this.navigation.navigateForward('/tabs/messages/new_broadcast/recipients_list', {
      state: { broadcastType: this.broadcastType, groupId },
    });
  }

  composeMessage(): void {
    // Remembers the latest navigation before the request starts. If the user opens a group while
    // the request runs, the comparison in the callback finds a different navigation, and the late
    // reply doesn't pull the user away from that page.
    const navigation = latestNavigation(this.router);
    this.submission.send(this.service.getMessagePermissons()).subscribe((messagePermissions) => {
      // During the request, the user may have deselected everybody, or opened a group.
      const hasNavigated = latestNavigation(this.router) !== navigation;
      // The count is read again here, after the reply, because the selection can change during the
      // request. With a count of 0 the page stays open.
      if (hasNavigated || !this.totalSelectedRecipientCount()) return;
      // The spread makes a plain object of the permissions. The router stores the state in the
      // browser's history, which keeps data but not the class of an object.
      void this.navigation.navigateForward('/tabs/messages/new_broadcast/compose_message', {
        state: { group: this.broadcastType, messagePermissions: { ...messagePermissions } },
      });
    });
  }
}

const NewBroadcastPageModule: Routes = [
  { path: '', component: NewBroadcastPage },
  {
    path: 'recipients_list',
    loadChildren: () => import('../recipients-list/recipients-list.page'),
  },
  {
    path: 'compose_message',
    loadChildren: () => import('../compose-message/compose-message.page'),
  },
];

/**
 * `loadChildren` can take the routes straight from a dynamic import if they are the default
 * export.
 */
export default NewBroadcastPageModule;
