import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';

type Change = () => Promise<unknown>;

/**
 * Starts each page change after the previous one has ended. The UI kit starts all waiting changes at the
 * same time: after two quick steps back, the first change hid the page that the second change had opened.
 */
export function queuePageChanges(outlet: IonRouterOutlet): void {
  const stack = outlet['stackCtrl'] as { wait(change: Change): Promise<unknown> };
  const startChange = stack.wait.bind(stack);
  let lastChange = Promise.resolve<unknown>(undefined);
  stack.wait = (change) => {
    const next = () => startChange(change);
    return (lastChange = lastChange.then(next, next));
  };
}
