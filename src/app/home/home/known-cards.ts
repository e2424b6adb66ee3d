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
  /** The height of its rows at the last visit. Until the server replies, it reserves their space. */
  rowsHeight?: number;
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
  cards: { route: string; link?: DashboardLink; rowsHeight?: number; name: string }[];
}

/** The cards that the account had at its last visit. Home shows them until the server replies. */
@Service()
export class KnownCards {
  private readonly store = inject(SyncStore);
  private readonly texts = inject(Texts);
  private readonly language = inject(Language);
  private readonly page = inject(DOCUMENT).documentElement;

  of(account: Session): Card[] {
    return (this.storedFor(account)?.cards ?? []).flatMap(({ route, link, rowsHeight }) =>
      featuresAt(route).map((feature) => ({ link, rowsHeight, feature })),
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
      cards: cards.map(({ feature, link, rowsHeight }) => ({
        route: feature.route,
        link,
        rowsHeight,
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
  return featuresOf(dashboard, role).map((feature) => ({
    feature,
    link: dashboard.links?.[feature.link ?? ''],
  }));
}
