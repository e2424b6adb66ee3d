// Capacitor runs this after each `npx cap add` and `npx cap sync`, once for each platform. "web" needs nothing.
import { settings } from '../../capacitor.config.ts';
import { completeAndroid } from './android.ts';
import { completeIos } from './ios.ts';

const complete = { android: completeAndroid, ios: completeIos };
const platform = process.env['CAPACITOR_PLATFORM_NAME'] as keyof typeof complete;

try {
  complete[platform]?.(settings);
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
