import { TestBed } from '@angular/core/testing';
import { PersistentStore } from './persistent-store';

describe('PersistentStore', () => {
  const restart = () => {
    TestBed.resetTestingModule();
    return TestBed.inject(PersistentStore);
  };
  beforeEach(() => localStorage.clear());

  it('keeps after a restart what was written last, also before it was ready', async () => {
    const store = restart();
    void store.set('user', { name: 'Ada' });
    void store.set('user', { name: 'Bo' });
    void store.set('links', {});
    await store.remove('links');
    const next = restart();
    expect(await next.get('user')).toEqual({ name: 'Bo' });
    expect(next.keys()).toEqual(['user']);
  });

  it('shows a change at once, and hands out copies', async () => {
    const store = restart();
    await store.ready;
    const user = { name: 'Ada' };
    void store.set('user', user);
    user.name = 'changed';
    store.now<typeof user>('user')!.name = 'changed';
    expect(store.now('user')).toEqual({ name: 'Ada' });
  });

  it('is emptied but for what is to stay, and leaves what is not its own', async () => {
    localStorage.setItem('isDarkMode', 'true');
    const store = restart();
    void store.set('accesstoken', 'abc');
    void store.set('schools', {});
    await store.clear(['schools']);
    expect(restart().keys()).toEqual([]);
    expect(await restart().get('schools')).toEqual({});
    expect(localStorage.length).toBe(2);
  });
});
