/*
 * Checks how the app keeps the sign-ins of several schools on one phone and changes between them.
 * `signIn` takes the same steps as a user: switch to a school, fill in the user's data, then add
 * the school to the saved ones. The tests then switch, sign out or remove schools, and compare the
 * store, `AppSettings` and the recorded requests. The partner and language services are replaced,
 * while the store and the user service are real. The last group checks the pictures in the search
 * results of the school directory.
 */
import { HttpTestingController } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { PartnerStatus } from '../partner/partner-status';
import { provideTestServer } from '../../../testing/server';
import { AppSettings } from '../settings/app-settings';
import { PersistentStore } from '../store/persistent-store';
import { Language } from '../texts/language';
import { UserService } from '../user/user.service';
import { DirectorySchool, MultiSchoolService } from './multi-school.service';

/**
 * The id is part of each value that tells schools apart: 7 gives the client id "school-7", which
 * the tests expect later in `SCHOOL_IDENTITY` and in the header `X-Client`.
 */
const directorySchool = (id: number): DirectorySchool => ({
  id,
  client_id: `school-${id}`,
  school_title: `School ${id}`,
  domain: `${id}.example`,
  locale: 'en',
  logo_thumb_url: '',
  logo_profile_url: '',
  cover_url: '',
});

describe('MultiSchoolService', () => {
  let schools: MultiSchoolService;
  let store: PersistentStore;
  let user: UserService;
  let server: HttpTestingController;
  // Created once for the whole group, so all its tests share this subject.
  const partnerUsers = new Subject();

  beforeEach(async () => {
    localStorage.clear();
    AppSettings.MULTI_SCHOOL_MODE = true;
    TestBed.configureTestingModule({
      providers: [
        provideTestServer(),
        { provide: PartnerStatus, useValue: { masterUserIdSubject: partnerUsers } },
        { provide: Language, useValue: { apply: () => Promise.resolve() } },
      ],
    });
    schools = TestBed.inject(MultiSchoolService);
    store = TestBed.inject(PersistentStore);
    user = TestBed.inject(UserService);
    server = TestBed.inject(HttpTestingController);
    await store.ready;
  });
  // Read while the group is being set up, before any `beforeEach` runs, so these are the original
  // values. `AppSettings` is shared and a new `TestBed` doesn't reset it, so each test must put
  // them back.
  const { MULTI_SCHOOL_MODE, SCHOOL_IDENTITY } = AppSettings;
  afterEach(() => Object.assign(AppSettings, { MULTI_SCHOOL_MODE, SCHOOL_IDENTITY }));

  // The order matters: the switch comes first, so that the user's data belongs to the new school,
  // and the school is added only when its data is complete.
  const signIn = async (id: number) => {
    await schools.switchSchool(directorySchool(id));
    user.setMasterUserId(id);
    user.setUserId(id);
    user.setRole('student');
    user.setAccessToken(`token-${id}`);
    // A key that no other school has.
    store.set(`only-${id}` as 'links', {});
    schools.addLoggedInSchool();
  };
  const signInAll = async (...ids: number[]) => {
    // One after the other, because all sign-ins write to the same store.
    for (const id of ids) await signIn(id);
  };
  // Reads the store at each call, so the result also shows changes since the last call.
  const saved = () => store.get('schools')!;
  /** The school whose data is in the store now. */
  const current = () => ({
    identity: AppSettings.SCHOOL_IDENTITY,
    token: store.get('accesstoken'),
    own: store.keys().filter((key) => key.startsWith('only-')),
  });
  // `match` also takes the requests off the server's list, so a second call returns only newer
  // ones.
  const deletions = () =>
    server
      .match(({ method }) => method === 'DELETE')
      .map(({ request }) => ({
        path: request.urlWithParams.replace(AppSettings.APP_API_URL, ''),
        client: request.headers.get('X-Client'),
        token: request.headers.get('Authorization'),
      }));

  it('never mixes the data of five schools when the user switches often', async () => {
    await signInAll(55, 7, 12, 30, 41);
    store.set('user_preferred_locale', 'ar');
    user.setDevice({ device_id: 'phone', device_type: 'ios' });
    for (const id of [7, 55, 7, 41, 12, 30]) {
      // Covers both ways to switch: 7, 55 and 41 use the saved entry, 12 and 30 only the id.
      if (id % 2) await schools.switchSchool(saved()[id]);
      else await schools.switchSchoolById(id);
      expect(current()).toEqual({
        identity: `school-${id}`,
        token: `token-${id}`,
        own: [`only-${id}`],
      });
    }
    // The language and the device belong to the phone, not to a school, so they must outlast all
    // switches.
    expect(store.get('user_preferred_locale')).toBe('ar');
    expect(user.getDevice()).toEqual({ device_id: 'phone', device_type: 'ios' });
  });

  it('saves the latest data of a school at each switch, also after a sign-out', async () => {
    await signInAll(7, 12);
    store.set('announcements_read', ['12']);
    await schools.switchSchoolById(7);
    user.logout();
    store.set('announcements_read', ['7']);
    await schools.switchSchoolById(12);
    expect(store.get('announcements_read')).toEqual(['12']);
    await schools.switchSchoolById(7);
    // School 7 gets back what was written after the sign-out, but not the user who signed out.
    expect([store.get('announcements_read'), store.get('userid')]).toEqual([['7'], undefined]);

    store.set('announcements_read', ['77']);
    schools.removeLoggedInSchool(12);
    // School 7 is already the current one. The switch must keep the value just written and not
    // bring back the older "7".
    await schools.switchSchool(saved()[7]);
    expect(store.get('announcements_read')).toEqual(['77']);

    // A school without a sign-in is not saved.
    await schools.switchSchool(directorySchool(30));
    await schools.switchSchoolById(7);
    expect(Object.keys(saved())).toEqual(['7']);
  });

  it('removes the school with the lowest id for a sixth school, but none for a saved one', async () => {
    user.setDevice({ device_id: 'phone', device_type: 'ios' });
    await signInAll(7, 12, 30, 41, 55);
    // School 41 is already among the five, so signing in again needs no space.
    await signIn(41);
    expect(Object.keys(saved())).toEqual(['7', '12', '30', '41', '55']);
    await signIn(20);
    // School 20 is the sixth, so 7 has to go. The list isn't in the order of the sign-ins, because
    // JavaScript lists whole-number keys in ascending order.
    expect(Object.keys(saved())).toEqual(['12', '20', '30', '41', '55']);
    // Otherwise, this school would still send pushes.
    expect(deletions()).toMatchObject([{ client: 'identity=school-7;' }]);
  });

  it('stays signed out of a school after a sign-out there', async () => {
    await signInAll(7, 12);
    user.logout();
    await schools.switchSchool(directorySchool(7));
    // The user signed out of 12, so its token stays away even after a visit to 7, while its other
    // data returns.
    await schools.switchSchool(directorySchool(12));
    expect(current()).toEqual({ identity: 'school-12', token: undefined, own: ['only-12'] });
  });

  it('keeps the cards of home only for the same school', async () => {
    await signInAll(7, 12);
    localStorage.setItem('home_cards', '{}');
    // School 12 is the current one, so nothing changes for home. The switch to 30 below is a real
    // change and removes the cards.
    await schools.switchSchool(saved()[12]);
    expect(localStorage.getItem('home_cards')).toBe('{}');
    await schools.switchSchool(directorySchool(30));
    expect(localStorage.getItem('home_cards')).toBeNull();
  });

  it('does nothing for a school that is not saved', async () => {
    await signIn(7);
    await schools.switchSchoolById(12);
    expect(current().token).toBe('token-7');
  });

  it('removes a school, deletes the device there, and signs out of the current school', async () => {
    user.setDevice({ device_id: 'phone', device_type: 'ios' });
    await signInAll(7, 12);
    schools.removeLoggedInSchool(7);
    // After the removal of 7 and this switch, 12 is still saved and has its own data, but no
    // token.
    await schools.switchSchool(saved()[12]);

    expect(Object.keys(saved())).toEqual(['12']);
    expect(current()).toEqual({ identity: 'school-12', token: undefined, own: ['only-12'] });
    const devices = deletions();
    // Each deletion must carry the identity and the token of its own school, although both schools
    // share one device id.
    expect(devices).toEqual(
      [7, 12].map((id) => ({
        path: 'api/mobile_devices/phone?device_type=ios',
        client: `identity=school-${id};`,
        token: `Bearer token=token-${id};`,
      })),
    );
  });

  it('publishes the user in a build for one school too, but saves nothing', () => {
    AppSettings.MULTI_SCHOOL_MODE = false;
    const onUser = vi.fn();
    // A `Subject` doesn't repeat earlier values, so subscribe before the school is added.
    partnerUsers.subscribe(onUser);
    user.setMasterUserId(5);
    user.setRole('guardian');
    schools.addLoggedInSchool();
    expect(onUser).toHaveBeenCalledWith(5);
    expect(saved()).toBeUndefined();
  });

  describe('the directory', () => {
    const search = (reply: object) => {
      const seen = vi.fn();
      schools.getSchools('a&b').subscribe(seen);
      // The "&" of the search text must arrive as "%26". Otherwise, it would start another
      // parameter.
      server
        .expectOne(({ urlWithParams }) => urlWithParams.endsWith('api/schools/search?key=a%26b'))
        .flush(reply);
      return seen.mock.lastCall![0] as { schools: DirectorySchool[] };
    };
    const withPictures = { ...directorySchool(7), cover_url: 'own.jpg', logo_thumb_url: 'own.png' };

    it('has default pictures if its first school has none', () => {
      const folder = `${AppSettings.SCHOOL_ASSETS_URL}/multischool_mobile_temp_assets/${AppSettings.PACKAGE_NAME}`;
      // The first school decides for the whole list: 12 has no pictures, so even the own pictures
      // of 7 give way to the default ones in the folder of its id.
      const reply = search({ schools: [directorySchool(12), withPictures] });
      expect(reply.schools[1]).toMatchObject({
        logo_profile_url: `${folder}/7/logo.png`,
        logo_thumb_url: `${folder}/7/logo.png`,
        cover_url: `${folder}/7/cover.jpg`,
      });
    });

    // Three replies that must pass unchanged: the first school has pictures, the list is empty, or
    // there is no list at all.
    it.each([{ schools: [withPictures, directorySchool(12)] }, { schools: [] }, { ok: false }])(
      'keeps its pictures otherwise: %j',
      (reply) => expect(search(reply)).toEqual(reply),
    );
  });
});
