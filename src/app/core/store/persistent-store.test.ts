import { TestBed } from '@angular/core/testing';
import { layBridge, withDefaults } from '../../../testing/phone';
import { PersistentStore } from './persistent-store';

describe('PersistentStore', () => {
  const restart = async () => {
    // What was changed is saved by then.
    await new Promise((resolve) => setTimeout(resolve));
    TestBed.resetTestingModule();
    const store = TestBed.inject(PersistentStore);
    await store.ready;
    return store;
  };
  beforeEach(() => localStorage.clear());

  it('keeps after a restart what was written last', async () => {
    const store = await restart();
    store.set('user', { name: 'Ada' });
    store.set('user', { name: 'Bo' });
    store.set('links', {});
    store.remove('links');
    const next = await restart();
    expect([next.get('user'), next.keys()]).toEqual([{ name: 'Bo' }, ['user']]);
  });

  it('hands out copies', async () => {
    const store = await restart();
    const user = { name: 'Ada' };
    store.set('user', user);
    user.name = 'changed';
    store.get<typeof user>('user')!.name = 'changed';
    expect(store.get('user')).toEqual({ name: 'Ada' });
  });

  it('is emptied but for what is to stay, and leaves what is not its own', async () => {
    localStorage.setItem('isDarkMode', 'true');
    const store = await restart();
    store.set('accesstoken', 'abc');
    store.set('schools', {});
    store.clear(['schools']);
    expect((await restart()).keys()).toEqual(['schools']);
    expect(localStorage.getItem('isDarkMode')).toBe('true');
  });

  it('asks a phone whose keystore is busy once more', async () => {
    localStorage.setItem('store.user', '"Ada"');
    layBridge({ platform: 'android', answers: withDefaults({}) });
    vi.spyOn(Storage.prototype, 'getItem').mockImplementationOnce(() => {
      throw new Error('busy');
    });
    expect((await restart()).get('user')).toBe('Ada');
  });

  it('saves all the same after a save that failed', async () => {
    const store = await restart();
    vi.spyOn(console, 'error').mockReturnValueOnce();
    vi.spyOn(Storage.prototype, 'setItem').mockImplementationOnce(() => {
      throw new Error('full');
    });
    store.set('user', 'Ada');
    await new Promise((resolve) => setTimeout(resolve));
    store.set('role', 'x');
    expect((await restart()).keys()).toEqual(['user', 'role']);
  });
});
