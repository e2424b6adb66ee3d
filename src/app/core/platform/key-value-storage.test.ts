import { installBridge, withDefaults } from '../../../testing/phone';
import { keyValueStorage } from './key-value-storage';

it('can be read while an iPhone is locked', async () => {
  const phone = installBridge({ platform: 'ios', answers: withDefaults({}) });
  await keyValueStorage().save({});
  const { KeychainAccess } = await import('@aparajita/capacitor-secure-storage');
  expect(phone.calls).toMatchObject([{ options: { access: KeychainAccess.afterFirstUnlock } }]);
});
