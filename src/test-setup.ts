import dayjs from 'dayjs';
import build from '../builds/local.json';

// The app's code reads the build's settings from the page when it loads.
const settings = document.createElement('script');
settings.type = 'application/json';
settings.id = 'build-settings';
settings.textContent = JSON.stringify(build);
document.head.append(settings);

// jsdom lacks these classes. Popovers, date pickers and lists that load more rows need them.
class Observer {
  observe(): void {}
  unobserve(): void {}
  disconnect(): void {}
}
Object.assign(globalThis, { ResizeObserver: Observer, IntersectionObserver: Observer });

// Test files may share a window, so each test removes the phone and the language that it has set.
afterEach(() => {
  Object.assign(window, { androidBridge: undefined, webkit: undefined });
  dayjs.locale('en');
});

// Long enough for a busy machine. Only tests that fail wait this long.
const timeout = 20_000;
vi.setConfig({ testTimeout: 2 * timeout, expect: { poll: { timeout } } });
const { waitFor, waitUntil } = vi;
vi.waitFor = (check, options) => waitFor(check, { timeout, ...(options as object) });
vi.waitUntil = (check, options) => waitUntil(check, { timeout, ...(options as object) });
