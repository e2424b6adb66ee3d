import { Location } from '@angular/common';
import { ElementRef, inject, signal } from '@angular/core';
import { NavController } from '@ionic/angular/nav-controller';
import { GateKind } from './gate';

/** Closes the page of a record, or the form for a new one. Create it in a field of the page, because it uses `inject()`. */
export class Leaving {
  private readonly navigation = inject(NavController);
  private readonly location = inject(Location);
  private readonly address = this.location.path();
  private readonly page = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /** The page closes in a moment. Until then, it must not send anything again. */
  readonly isClosing = signal(false);

  constructor(
    private readonly kind: GateKind,
    /** Employees may see their own visitors, even without the right to see the lists. */
    private readonly mayReadList: () => boolean = () => true,
  ) {}

  /** Returns to the list for this kind of record. Without the right to see it, goes back one page. */
  async goToRecords(): Promise<void> {
    if (!this.mayReadList()) {
      if (!(await this.navigation.pop())) void this.navigation.navigateBack('/tabs');
      return;
    }
    void this.navigation.navigateBack('/gate-management', { state: { currentTab: this.kind } });
  }

  /**
   * Goes back after a moment, so that the user sees the result. If another page covers this one, such as the
   * offline page, this one closes when the user returns to it.
   */
  leaveSoon(): void {
    this.isClosing.set(true);
    setTimeout(() => void this.leave(), 250);
  }

  private async leave(): Promise<void> {
    if (this.location.path() !== this.address) {
      this.page.addEventListener('ionViewDidEnter', () => void this.leave(), { once: true });
      return;
    }
    if (!(await this.navigation.pop())) void this.goToRecords();
  }
}
