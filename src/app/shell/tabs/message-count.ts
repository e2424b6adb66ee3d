import { computed, effect, inject, Service, signal } from '@angular/core';
import { TopicBus } from '../../core/bus/topic-bus';
import { PersistentStore } from '../../core/store/persistent-store';

/**
 * The number of new messages that the user has not seen. It is not part of the tabs, because a push can open
 * new tabs. It returns to 0 when the account changes.
 */
@Service()
export class MessageCount {
  private readonly count = signal(0);
  readonly value = this.count.asReadonly();

  constructor() {
    const bus = inject(TopicBus);
    bus.on('newmessage:received').subscribe(() => this.count.update((count) => count + 1));
    bus
      .on<number>('chat:seen')
      .subscribe((seen) => this.count.update((count) => Math.max(0, count - seen)));
    bus.on('message:read').subscribe(() => this.count.set(0));
    const store = inject(PersistentStore);
    const account = computed(() => store.watch('accesstoken'));
    effect(() => {
      account();
      this.count.set(0);
    });
  }
}
