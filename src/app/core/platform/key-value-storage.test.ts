/*
 * Saves an empty set of texts on a simulated iPhone and expects exactly one recorded bridge call,
 * carrying the access level set before the write.
 */
import { installBridge, withDefaults } from '../../../testing/phone';
import { keyValueStorage } from './key-value-storage';

it('saves the texts so that the app can read them while an iPhone is locked', async () => {
  const phone = installBridge({ platform: 'ios', answers: withDefaults({}) });
  await keyValueStorage().save({});
  const { KeychainAccess } = await import('@aparajita/capacitor-secure-storage');
  expect(phone.calls).toMatchObject([{ options: { access: KeychainAccess.afterFirstUnlock } }]);
});
