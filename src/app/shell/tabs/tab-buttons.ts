export interface TabButton {
  /** The page that the button opens. */
  tab: string;
  label: string;
  icon?: string;
  picture?: string;
}

const home = { tab: 'home', label: 'tabs.home', icon: 'home' };
const messages = { tab: 'messages', label: 'tabs.messages', icon: 'chatbox' };
const events = { tab: 'events', label: 'tabs.events', icon: 'calendar' };
const me = { tab: 'account', label: 'tabs.me', icon: 'people' };
const solution = {
  tab: 'lumora',
  label: 'tabs.solution',
  picture: 'assets/icon/lumora/lumora.svg',
};

/** The buttons of the tab bar for a role, with or without the partner's learning service. */
export function tabButtons(role: string | undefined, partner: boolean): TabButton[] {
  const employee = role === 'employee';
  const classes = {
    tab: employee ? 'my-class' : 'student-class',
    label: partner ? 'tabs.academics' : 'tabs.my_class',
    icon: 'book',
  };
  return partner
    ? [home, messages, employee ? events : solution, classes]
    : [home, messages, classes, events, me];
}

const FULL_SCREEN = [
  'chat_box',
  'broadcast',
  'new_broadcast',
  'recipients_list',
  'compose_message',
  'new_message',
  'course-details',
  'about-course',
  'reader',
  'videos',
  'discussions',
];

/** Whether a page hides the tab bar to use the full height of the screen. */
export const isFullScreen = (address: string): boolean =>
  FULL_SCREEN.includes(address.split('/').at(-1)!.split('?')[0]);
