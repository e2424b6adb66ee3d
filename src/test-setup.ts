import dayjs from 'dayjs';
import build from '../builds/local.json';

// The build's settings stand in the page before the app's code reads them.
const settings = document.createElement('script');
settings.type = 'application/json';
settings.id = 'build-settings';
settings.textContent = JSON.stringify(build);
document.head.append(settings);

// jsdom lacks these; popovers, date pickers and endless lists need them to exist.
class Observer {
  observe(): void {}
  unobserve(): void {}
  disconnect(): void {}
}
Object.assign(globalThis, { ResizeObserver: Observer, IntersectionObserver: Observer });

// Test files may share a window: neither a phone nor a language of one must be there for the next.
afterEach(() => {
  Object.assign(window, { androidBridge: undefined, webkit: undefined });
  dayjs.locale('en');
});

// A busy machine takes its time: only a failure waits this long.
const timeout = 20_000;
vi.setConfig({ testTimeout: 2 * timeout, expect: { poll: { timeout } } });
const { waitFor, waitUntil } = vi;
vi.waitFor = (check, options) => waitFor(check, { timeout, ...(options as object) });
vi.waitUntil = (check, options) => waitUntil(check, { timeout, ...(options as object) });
