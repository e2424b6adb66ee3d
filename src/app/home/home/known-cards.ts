import { inject, Service } from '@angular/core';
import { DashboardLink } from '../../core/behaviours/link-activate';
import { PersistentStore } from '../../core/store/persistent-store';
import { Session } from '../../core/user/session-guard';
import { Dashboard } from './dashboard';
import { Feature, featuresAt, featuresOf } from './features';

export interface Card {
  feature: Feature;
  link?: DashboardLink;
  /** Kept free until they arrive, so that nothing moves below a finger. */
  rows: number;
}

interface Stored {
  account: string;
  cards: { route: string; link?: DashboardLink; rows: number }[];
}

/**
 * The cards that an account had at its last visit: they stand before the server has answered. What
 * waits behind them, only the server knows.
 */
@Service()
export class KnownCards {
  private readonly store = inject(PersistentStore);

  of(account: Session): Card[] {
    const stored = this.store.get<Stored>('home_cards');
    if (stored?.account !== nameOf(account)) return [];
    return stored.cards.flatMap(({ route, ...card }) =>
      featuresAt(route).map((feature) => ({ ...card, feature })),
    );
  }

  keep(account: Session, cards: Card[]): void {
    const stored: Stored = {
      account: nameOf(account),
      cards: cards.map(({ feature, ...card }) => ({ ...card, route: feature.route })),
    };
    this.store.set('home_cards', stored);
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
