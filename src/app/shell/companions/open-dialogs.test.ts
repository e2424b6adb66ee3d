import { guardDialogs } from './open-dialogs';

test('the second tap of a double tap closes no dialog', () => {
  guardDialogs();
  const [button, beside] = ['button', 'ion-backdrop'].map((name) =>
    document.body.appendChild(document.createElement(name)),
  );
  const heard: number[] = [];
  document.body.addEventListener('click', ({ timeStamp }) => heard.push(timeStamp), true);
  const tap = (element: Element, timeStamp: number) =>
    element.dispatchEvent(
      Object.defineProperty(new MouseEvent('click', { bubbles: true }), 'timeStamp', {
        value: timeStamp,
      }),
    );
  tap(button, 1000);
  tap(beside, 1300);
  tap(beside, 2000);
  expect(heard).toEqual([1000, 2000]);
});
