import { Component, computed, inject, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { tap } from 'rxjs';
import { MoreRows } from '../../core/lists/more-rows';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { Id } from '../../core/models/model';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { pageState } from '../../core/ui/page-state';
import { SearchField } from '../../core/ui/search-field';
import { AUDIENCES } from '../audiences';
import { MessageService } from '../message.service';
import { RecipientType } from '../models';
import { MultipleStateCheckboxComponent } from '../new-broadcast/multiple-state-checkbox';
import { filterByTitle, GroupMember, mergeMembers, SelectionStatus } from '../recipient-group';

/** Lets the user select members of a group for a broadcast. Each tap changes the selection at once, without saving. */
@Component({
  selector: 'page-recipients-list',
  imports: [
    EmptyState,
    IonButton,
    IonContent,
    IonFooter,
    IonToolbar,
    LoadEnd,
    MoreRows,
    MultipleStateCheckboxComponent,
    PageHeader,
    SearchField,
    TranslatorPipe,
  ],
  templateUrl: './recipients-list.page.html',
  styleUrl: '../selection.css',
})
export class RecipientsListPage {
  private readonly service = inject(MessageService);
  private readonly state = pageState<{ broadcastType: RecipientType; groupId: Id }>('groupId');

  readonly broadcastType = this.state.broadcastType;
  readonly group = this.findGroup();
  readonly loadedMembers = load({
    stream: () => {
      const { loadMembers, subtitle } = AUDIENCES[this.broadcastType];
      return loadMembers(this.service, this.group.groupId).pipe(
        tap((members) => {
          const newest = members.map((member) => ({
            recipientId: member.recipientId,
            title: String(member.fullName ?? ''),
            subtitle: subtitle(member),
          }));
          this.service.updateRecipients(this.group.groupId, mergeMembers(this.group, newest));
        }),
      );
    },
    forbidden: 'stay',
  });

  readonly filterKey = signal('');
  readonly recipients = computed(() => filterByTitle(this.group.recipients(), this.filterKey()));

  onSelectStateChange(selectionStatus: SelectionStatus, { recipientId }: GroupMember): void {
    this.group.recipients.update((members) =>
      members.map((member) =>
        member.recipientId === recipientId ? { ...member, selectionStatus } : member,
      ),
    );
  }

  private findGroup() {
    const group = this.service.getRecipientGroup(this.state.groupId);
    if (!group) throw new Error('The page was opened for a group that is not loaded.');
    return group;
  }
}

const RecipientsListPageModule: Routes = [{ path: '', component: RecipientsListPage }];

export default RecipientsListPageModule;
