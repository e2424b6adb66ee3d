/*
 * Runs install against a simulated Android bridge that answers the update with a given result
 * code. Code 0 gives true and code 1 gives false, both without opening the store. Codes 3 and 4
 * are neither OK nor CANCELED, so install opens the store once and returns false.
 */
import { TestBed } from '@angular/core/testing';
import { installBridge, withDefaults } from '../../../testing/phone';
import { Texts } from '../texts/texts.service';
import { AppUpdate } from './app-update';

it.each([
  { result: 'the app is updated', code: 0, updated: true, opened: 0 },
  { result: 'the user cancels', code: 1, updated: false, opened: 0 },
  { result: 'an update is already in progress', code: 3, updated: false, opened: 1 },
  { result: 'the phone does not allow the update', code: 4, updated: false, opened: 1 },
])('if $result, opens the store $opened times', async ({ code, updated, opened }) => {
  TestBed.configureTestingModule({ providers: [{ provide: Texts, useValue: {} }] });
  const answers = withDefaults({ 'AppUpdate.performImmediateUpdate': { code } });
  const phone = installBridge({ platform: 'android', answers });
  expect(await TestBed.inject(AppUpdate).install()).toBe(updated);
  expect(phone.calls.filter(({ name }) => name === 'AppUpdate.openAppStore')).toHaveLength(opened);
});
