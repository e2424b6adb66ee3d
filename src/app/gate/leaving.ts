import { Location } from '@angular/common';
import { inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { GateKind } from './gate';

/** The ways out of a record's page, and of the form for a new one. Make it where a page's fields are made. */
export class Leaving {
  private readonly navigation = inject(NavController);
  private readonly location = inject(Location);
  private readonly address = this.location.path();

  /** All is done: what is still to be seen must not be sent again. */
  readonly isDone = signal(false);

  constructor(
    private readonly kind: GateKind,
    /** Whoever is visited may see his visitor, and none of the lists. */
    private readonly mayReadList: () => boolean = () => true,
  ) {}

  /** To the records of the same kind; where they lie below already, that page shows again. */
  async toRecords(): Promise<void> {
    if (!this.mayReadList()) {
      if (!(await this.navigation.pop())) void this.navigation.navigateBack('/tabs');
      return;
    }
    void this.navigation.navigateBack('/gate-management', { state: { currentTab: this.kind } });
  }

  /** Back, once the user has seen how it ended, and only if he has not left by himself. */
  soon(): void {
    this.isDone.set(true);
    setTimeout(() => void this.leave(), 250);
  }

  private async leave(): Promise<void> {
    if (this.location.path() !== this.address) return;
    if (!(await this.navigation.pop())) void this.toRecords();
  }
}
