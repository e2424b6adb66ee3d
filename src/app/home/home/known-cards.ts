import { DOCUMENT, inject, Service } from '@angular/core';
import { DashboardLink } from '../../core/store/stored';
import { SyncStore } from '../../core/store/sync-store';
import { Language } from '../../core/texts/language';
import { Texts } from '../../core/texts/texts.service';
import { Session } from '../../core/user/session-guard';
import { Dashboard } from './dashboard';
import { Feature, featuresAt, featuresOf } from './features';

export interface Card {
  feature: Feature;
  link?: DashboardLink;
  /** The next start reserves space for this number of rows, so that nothing moves while the user taps. */
  rows: number;
}

/** The data with which `index.html` shows the cards before the app's code is loaded. */
interface Stored {
  account: string;
  /** If the app starts in another language, `index.html` doesn't show the cards. */
  language: string;
  direction: string;
  title: string;
  /** Pixels between the bar and the cards. */
  above: number;
  cards: { route: string; link?: DashboardLink; rows: number; name: string }[];
}

/** The cards that the account had at its last visit. Home shows them until the server replies. */
@Service()
export class KnownCards {
  private readonly store = inject(SyncStore);
  private readonly texts = inject(Texts);
  private readonly language = inject(Language);
  private readonly page = inject(DOCUMENT).documentElement;

  of(account: Session): Card[] {
    return (this.storedFor(account)?.cards ?? []).flatMap(({ route, link, rows }) =>
      featuresAt(route).map((feature) => ({ link, rows, feature })),
    );
  }

  heightAbove(account: Session): number | undefined {
    return this.storedFor(account)?.above;
  }

  save(account: Session, cards: Card[], above: number): void {
    const stored: Stored = {
      account: nameOf(account),
      // This signal changes after the texts. The page then saves the cards again, in the new language.
      language: this.language.currentLangLocale(),
      direction: this.page.dir,
      title: this.texts.get('home.title'),
      above,
      cards: cards.map(({ feature, link, rows }) => ({
        route: feature.route,
        link,
        rows,
        name: this.texts.get(feature.name),
      })),
    };
    this.store.setItem('home_cards', JSON.stringify(stored));
  }

  private storedFor(account: Session): Stored | undefined {
    const stored = JSON.parse(this.store.getItem('home_cards') ?? 'null') as Stored | null;
    return stored?.account === nameOf(account) ? stored : undefined;
  }
}

const nameOf = ({ role, userId, masterUserId }: Session) => `${role} ${userId} ${masterUserId}`;

export function cardsOf(dashboard: Dashboard, { role }: Session): Card[] {
  const { timetables, events, leaveRequests, links } = dashboard;
  const rows: Record<string, number | undefined> = {
    timetables: timetables?.periods?.length,
    events: events?.events?.length,
    leaveRequests: leaveRequests?.pendingCount && 1,
  };
  return featuresOf(dashboard, role).map((feature) => {
    const { link = '' } = feature;
    return { feature, link: links?.[link], rows: rows[link] ?? 0 };
  });
}
