import type { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';

type Change = () => Promise<unknown>;

/**
 * Has page changes follow each other. The kit lets all that wait for one begin at its end: after two
 * quick steps back, the end of the first hid the page that the second had opened, for good.
 */
export function queuePageChanges(outlet: IonRouterOutlet): void {
  const pages = outlet['stackCtrl'] as { wait(change: Change): Promise<unknown> };
  const begin = pages.wait.bind(pages);
  let last = Promise.resolve<unknown>(undefined);
  pages.wait = (change) => {
    const next = () => begin(change);
    return (last = last.then(next, next));
  };
}
