import build from '../../../../builds/local.json';
import { faultsOf } from './build-settings';

const changed = (change: object) => ({
  ...build,
  AppSettings: { ...build.AppSettings, ...change },
});

describe('faultsOf', () => {
  it.each([
    { file: build, faults: [] },
    {
      file: changed({ APP_API_URL: undefined }),
      faults: ['"APP_API_URL" must be: address ending with "/".'],
    },
    {
      file: changed({ APP_API_URL: 'https://school.example' }),
      faults: ['"APP_API_URL" must be: address ending with "/".'],
    },
    {
      file: changed({ APP_API_URL: 'http://school.example/', MS_DOMAIN: 'http://10.evil.example' }),
      faults: ['APP_API_URL', 'MS_DOMAIN'].map(
        (key) => `"${key}" must begin with "https://": passwords or tokens go there.`,
      ),
    },
    {
      file: changed({ APP_API_URL: 'http://192.168.0.7:3000/', MS_DOMAIN: 'http://localhost' }),
      faults: [],
    },
    { file: changed({ DEMO_MODE: 'yes' }), faults: ['"DEMO_MODE" must be: flag.'] },
    {
      file: changed({ STORE_COUNTRY: 'Oman' }),
      faults: ['"STORE_COUNTRY" must be: two-letter country code.'],
    },
    { file: changed({ COLOR: '#fff' }), faults: ['"COLOR" is not a known key of AppSettings.'] },
    {
      file: { AppSettings: build.AppSettings },
      faults: ['"available_locales" must be a list of language codes.'],
    },
  ])('finds $faults', ({ file, faults }) => {
    expect(faultsOf(file)).toEqual(faults);
  });

  it('names a missing key', () => {
    const { APP_NAME: _, ...AppSettings } = build.AppSettings;
    expect(faultsOf({ ...build, AppSettings })).toEqual([
      '"APP_NAME" is missing from AppSettings (text).',
    ]);
  });
});
