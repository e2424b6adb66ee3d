/*
 * Checks the store from two sides: through its own methods, and in `localStorage`, where its
 * values stand as JSON under keys that begin with `store.`. Time is faked, so the pauses between
 * retries pass only when a test advances the clock. For a restart, a second store is built over
 * the same `localStorage` and has to load what the first one saved.
 */
import { TestBed } from '@angular/core/testing';
import { PersistentStore } from './persistent-store';

describe('PersistentStore', () => {
  const launch = () => {
    // Without the reset, `inject` would return the existing store, with its values still in
    // memory.
    TestBed.resetTestingModule();
    return TestBed.inject(PersistentStore);
  };
  const restart = async () => {
    // By then, all changes are saved.
    await vi.advanceTimersByTimeAsync(1000);
    const store = launch();
    await vi.advanceTimersByTimeAsync(1000);
    await store.ready;
    return store;
  };
  const failNext = (method: 'getItem' | 'setItem', times: number) => {
    vi.spyOn(console, 'error').mockReturnValue();
    // After `times` errors, the spy calls the real method again, so a retry can succeed.
    const spy = vi.spyOn(Storage.prototype, method);
    for (let time = 0; time < times; time++)
      spy.mockImplementationOnce(() => {
        throw new Error('busy');
      });
  };
  beforeEach(() => {
    vi.useFakeTimers();
    localStorage.clear();
  });
  afterEach(() => {
    vi.restoreAllMocks();
    vi.useRealTimers();
  });

  it('has the latest values after a restart', async () => {
    const store = await restart();
    store.set('user', { name: 'Ada' });
    store.set('user', { name: 'Bo' });
    store.set('links', {});
    store.remove('links');
    const next = await restart();
    expect([next.get('user'), next.keys()]).toEqual([{ name: 'Bo' }, ['user']]);
  });

  it('returns copies', async () => {
    const store = await restart();
    const user = { name: 'Ada' };
    store.set('user', user);
    user.name = 'changed';
    (store.get('user') as typeof user).name = 'changed';
    expect(store.get('user')).toEqual({ name: 'Ada' });
  });

  it('clears all its keys except the given ones, and no others', async () => {
    localStorage.setItem('isDarkMode', 'true');
    const store = await restart();
    store.set('accesstoken', 'abc');
    store.set('schools', {});
    store.clear(['schools']);
    expect((await restart()).keys()).toEqual(['schools']);
    expect(localStorage.getItem('isDarkMode')).toBe('true');
  });

  it('saves nothing until the old values are loaded', async () => {
    localStorage.setItem('store.username', '"Ada"');
    // If each load uses up one error, the pauses add up to 200 + 400 + 800 + 1600 + 3200 = 6200
    // ms. The check after 1000 ms comes before that, the one after 11,000 ms comes later.
    failNext('getItem', 5);
    const store = launch();
    store.set('links', {});
    await vi.advanceTimersByTimeAsync(1000);
    expect({ ...localStorage }).toEqual({ 'store.username': '"Ada"' });
    await vi.advanceTimersByTimeAsync(10_000);
    expect(store.get('username')).toBe('Ada');
    expect({ ...localStorage }).toEqual({ 'store.username': '"Ada"', 'store.links': '{}' });
  });

  it('keeps values that it cannot read until a sign-in', async () => {
    localStorage.setItem('store.username', '"Ada"');
    localStorage.setItem('store.accounts', '[]');
    failNext('getItem', 5);
    const store = launch();
    store.leaveUnread();
    await store.ready;
    store.set('username', 'Bo');
    // Long enough for a retry to succeed. `read` then drops the old values and doesn't allow
    // saving, so "Bo" stays in memory only.
    await vi.advanceTimersByTimeAsync(20_000);
    expect([store.get('accounts'), localStorage.getItem('store.username')]).toEqual([
      undefined,
      '"Ada"',
    ]);
    store.replaceUnread();
    const next = await restart();
    expect([next.get('username'), next.keys()]).toEqual(['Bo', ['username']]);
  });

  it('retries a failed save, and keeps the old values until then', async () => {
    const store = await restart();
    store.set('accesstoken', 'abc');
    store.set('username', 'Ada');
    // Runs the waiting promise callbacks, so the first save is done before the next changes.
    await vi.advanceTimersByTimeAsync(0);
    store.remove('accesstoken');
    store.set('username', 'Bo');
    // The second save is only queued so far, so the error still hits its first write.
    failNext('setItem', 1);
    await vi.advanceTimersByTimeAsync(0);
    expect({ ...localStorage }).toEqual({
      'store.accesstoken': '"abc"',
      'store.username': '"Ada"',
    });
    await vi.advanceTimersByTimeAsync(200);
    expect({ ...localStorage }).toEqual({ 'store.username': '"Bo"' });
  });
});
