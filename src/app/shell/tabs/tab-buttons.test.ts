import { isFullScreen, tabButtons } from './tab-buttons';

it.each([
  { role: 'employee', partner: true, bar: 'home messages events my-class' },
  { role: 'guardian', partner: true, bar: 'home messages lumora student-class' },
  { role: 'employee', partner: false, bar: 'home messages my-class events account' },
  { role: 'student', partner: false, bar: 'home messages student-class events account' },
  { role: undefined, partner: false, bar: 'home messages student-class events account' },
])('for the role $role (partner: $partner), the tab bar is: $bar', ({ role, partner, bar }) => {
  const tabs = tabButtons(role, partner).map(({ tab }) => tab);
  expect(tabs.join(' ')).toBe(bar);
});

it.each([
  ['/tabs/messages/chat_box', true],
  ['/tabs/messages/new_message?to=3', true],
  ['/tabs/messages', false],
  ['/tabs/learn/comments', false],
])('%s hides the tab bar: %s', (address, hidden) => {
  expect(isFullScreen(address)).toBe(hidden);
});
