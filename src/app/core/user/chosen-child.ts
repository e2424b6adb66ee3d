import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { sameId } from '../models/model';
import { PersistentStore } from '../store/persistent-store';
import { roleOf } from './role';

/** The child that a guardian has chosen in the side menu. All pages show the data of this child. */
@Service()
export class ChosenChild {
  private readonly store = inject(PersistentStore);
  private readonly location = inject(Location);

  /** The child's name, to show below a page's title: `<page-header [note]="child.name()">`. Empty for other users. */
  name(): string {
    const id = this.store.get('userid');
    return this.children().find((child) => sameId(child.id, id))?.fullName ?? '';
  }

  /** Whether a push has opened this page that may be about another child. */
  mayBeAnother(): boolean {
    const state = this.location.getState() as { ofPush?: boolean } | null;
    return !!state?.ofPush && this.children().length > 1;
  }

  private children() {
    if (roleOf(this.store.get('userrole')) !== 'guardian') return [];
    return (this.store.get('accounts') ?? []).filter(({ role }) => roleOf(role) === 'guardian');
  }
}
