/*
 * Offers three ways to a recipient: tabs with quick contacts, tabs with the members of a group,
 * and a search. One request brings the permissions and the quick contacts, and the tabs, the
 * search and the help are all derived from its reply. `tabVisit` holds the open tab and adapts
 * when the tabs change. Whichever way the user takes, `composeMessage` opens the form with the
 * chosen person and the permissions from that same reply.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { NavController } from '@ionic/angular/nav-controller';
import { map } from 'rxjs';
import { assertData, listOf } from '../../core/http/reply';
import { load } from '../../core/loading/load';
import { LoadEnd } from '../../core/loading/load-end';
import { TranslatorPipe } from '../../core/texts/translator.pipe';
import { EmptyState } from '../../core/ui/empty-state';
import { PageHeader } from '../../core/ui/page-header';
import { PageTabs } from '../../core/ui/page-tabs';
import { SearchField } from '../../core/ui/search-field';
import { SessionGuard } from '../../core/user/session-guard';
import { MessageService } from '../message.service';
import { RecipientList, RecipientProfile } from '../models';
import { ContactList } from './contact-list';
import { GroupMembers } from './group-members';
import { ContactsTab, mayMessageAnybody, quickContactsOf, tabsOf } from './quick-contacts';

/**
 * The `Record` type requires a name for each tab. Two pairs of ideas share a text: 'students' and
 * 'students_contacts' have the same name, so code must tell tabs apart by their key.
 */
const LABELS: Record<ContactsTab, string> = {
  recent: 'new_message.frequent',
  employees: 'new_message.employees',
  students: 'new_message.students',
  parents: 'new_message.parents',
  students_contacts: 'new_message.students',
  teachers_contacts: 'new_message.teachers',
};

/** Lets the user choose the recipient of a message. */
@Component({
  selector: 'page-new-message',
  imports: [
    ContactList,
    EmptyState,
    GroupMembers,
    IonButton,
    IonContent,
    IonToolbar,
    LoadEnd,
    PageHeader,
    PageTabs,
    SearchField,
    TranslatorPipe,
  ],
  templateUrl: './new-message.page.html',
  styleUrl: './new-message.page.css',
})
export class NewMessagePage {
  private readonly service = inject(MessageService);
  private readonly navigation = inject(NavController);
  private readonly session = inject(SessionGuard).open({ userId: 'Account not found' });

  readonly contacts = load({
    params: () => this.session,
    stream: () =>
      this.service
        .getQuickContacts()
        .pipe(map(assertData('message_permissions', 'recipients')), map(quickContactsOf)),
    forbidden: 'stay',
  });
  /**
   * Until the contacts arrive, there are no tabs and no first tab, so `tabVisit` starts with an
   * undefined tab.
   */
  private readonly available = computed((): ReturnType<typeof tabsOf> => {
    const contacts = this.contacts.value();
    return contacts ? tabsOf(contacts) : { tabs: [] };
  });
  readonly tabs = computed(() => this.available().tabs);
  readonly namedTabs = computed(() => this.tabs().map((tab) => ({ tab, name: LABELS[tab] })));
  /** The open tab. Each visit to a tab creates a new object, so that the tab loads again. */
  readonly tabVisit = linkedSignal<ReturnType<typeof tabsOf>, { tab?: ContactsTab }>({
    source: this.available,
    // Keeps the open tab when the contacts change, if it still exists. It then returns the same
    // object, so this doesn't count as a new visit. If the tab is gone, for example 'recent' after
    // a reply without contacts, the first tab opens. The same happens when the first contacts
    // arrive, because no tab was open before.
    computation: ({ tabs, first }, previous) => {
      const tab = previous?.value.tab;
      return previous && tab && tabs.includes(tab) ? previous.value : { tab: first };
    },
  });
  /**
   * False until the contacts have arrived, because the permissions are unknown before that.
   */
  readonly maySearch = computed(() => {
    const contacts = this.contacts.value();
    return !!contacts && mayMessageAnybody(contacts);
  });
  /** If there is no search and no tab for the quick contacts, they show below all tabs. */
  readonly hasQuickContactsOnly = computed(
    () => !this.maySearch() && !this.tabs().includes('recent'),
  );
  /** The administrator shows on the tab of the teachers. Without this tab, they show with the quick contacts. */
  readonly showsHelp = computed(() => {
    // `quickContactsOf` leaves `admin` undefined if the reply lacks the field, but turns null into
    // an empty list. An empty list passes this check.
    if (!this.contacts.value()?.admin) return false;
    const { tab } = this.tabVisit();
    if (this.tabs().includes('teachers_contacts')) return tab === 'teachers_contacts';
    return tab === 'recent' || this.hasQuickContactsOnly();
  });

  readonly searchKey = signal('');
  readonly results = load({
    params: () => this.searchKey() || undefined,
    stream: (text) =>
      this.service.getSearchResults(text).pipe(
        map(listOf('results')),
        map((results) => results.map((result) => new RecipientList(result))),
      ),
    forbidden: 'stay',
  });

  /** While the user types, the old results stay until the new ones arrive. */
  readonly shownResults = linkedSignal<
    Partial<{ newest: RecipientList[]; mustClear: boolean }>,
    RecipientList[] | undefined
  >({
    // `newest` is undefined while a new search runs, which alone doesn't clear the list. An empty
    // search text or a failed search does, so that old results don't stand below a text they don't
    // belong to.
    source: () => ({
      newest: this.results.value(),
      mustClear: !this.searchKey() || !!this.results.error(),
    }),
    // With results for "an" on the screen, typing "ann" keeps them until the reply. If that reply
    // is an empty list, it replaces them, because `??` passes over only null and undefined.
    computation: ({ newest, mustClear }, previous) =>
      newest ?? (mustClear ? undefined : previous?.value),
  });

  showTab(tab: ContactsTab): void {
    this.tabVisit.set({ tab });
    // The quick contacts belong to this page's own request, so a visit to their tab must repeat
    // that request. The reply can also change the set of tabs.
    if (tab === 'recent') this.contacts.reload();
  }

  composeMessage(user: RecipientProfile, group?: 'parents'): void {
    // The `!` requires that the contacts have loaded before anybody can be chosen. Otherwise this
    // line throws.
    const { messagePermissions } = this.contacts.value()!;
    // The form gets a `user` here, while the page for a new broadcast sends only a `group`. The
    // spreads make plain objects, because the history state doesn't keep classes.
    void this.navigation.navigateForward('/tabs/messages/new_message/compose_message', {
      state: { user: { ...user }, group, messagePermissions: { ...messagePermissions } },
    });
  }
}

const NewMessagePageModule: Routes = [
  { path: '', component: NewMessagePage },
  {
    path: 'compose_message',
    loadChildren: () => import('../compose-message/compose-message.page'),
  },
];

export default NewMessagePageModule;
