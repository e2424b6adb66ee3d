import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { sameId } from '../models/model';
import { PersistentStore } from '../store/persistent-store';
import { roleOf } from './role';

/** A guardian sees the pages of one child at a time. */
@Service()
export class ChosenChild {
  private readonly store = inject(PersistentStore);
  private readonly location = inject(Location);

  /** Stands below the title of a page that looks alike for each child: `[note]="child.name()"`. */
  name(): string {
    const id = this.store.get('userid');
    return this.children().find((child) => sameId(child.id, id))?.fullName ?? '';
  }

  /** The page was opened by a push, which may be about a child that is not chosen now. */
  mayBeAnother(): boolean {
    const state = this.location.getState() as { ofPush?: boolean } | null;
    return !!state?.ofPush && this.children().length > 1;
  }

  private children() {
    if (roleOf(this.store.get('userrole')) !== 'guardian') return [];
    return (this.store.get('accounts') ?? []).filter(({ role }) => roleOf(role) === 'guardian');
  }
}
