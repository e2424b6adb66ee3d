/** What the phone answers to the app's calls. An answer with `error` is a refusal. */
const ANSWERS = {
  'App.exitApp': {},
  'App.getInfo': { name: 'School', id: 'local.school', version: '4.2.0', build: '420' },
  'AppLauncher.openUrl': { completed: true },
  'AppUpdate.getAppUpdateInfo': { updateAvailability: 1 },
  'AppUpdate.performImmediateUpdate': { code: 0 },
  'CapacitorHttp.get': {
    status: 200,
    data: { results: [{ trackViewUrl: 'https://store.example/school' }] },
  },
  'Clipboard.write': {},
  'Device.getInfo': { osVersion: '16.1' },
  'FileOpener.open': {},
  'FilePicker.pickFiles': { files: [] },
  'FileTransfer.downloadFile': {},
  'Filesystem.deleteFile': {},
  'Filesystem.getUri': { uri: 'file:///documents/file' },
  'Filesystem.readFile': { data: btoa('%PDF-1.7') },
  'Filesystem.readdir': { files: [] },
  'Filesystem.rename': {},
  'Filesystem.stat': {},
  'Filesystem.writeFile': {},
  'FirebaseMessaging.checkPermissions': { receive: 'granted' },
  'FirebaseMessaging.getToken': { token: 'phone-token' },
  'FirebaseMessaging.requestPermissions': { receive: 'granted' },
  'InAppBrowser.openInWebView': {},
  'Keyboard.setScroll': {},
  'LocalNotifications.checkPermissions': { display: 'granted' },
  'LocalNotifications.createChannel': {},
  'LocalNotifications.schedule': { notifications: [{ id: 1 }] },
  'Network.getStatus': { connected: true },
  'ScreenOrientation.lock': {},
  'SecureStorage.internalGetItem': {},
  'SecureStorage.internalRemoveItem': {},
  'SecureStorage.internalSetItem': {},
  'SmsReader.getHash': { hashCode: 'hash' },
  'SmsReader.listen': {},
  'SmsReader.stop': {},
  'SplashScreen.hide': {},
  'SystemBars.setStyle': {},
  'TextZoom.getPreferred': { value: 1 },
  'TextZoom.set': {},
};

export type PhoneCall = keyof typeof ANSWERS;
export type PhoneAnswers = Partial<Record<PhoneCall, object>>;

export interface Phone {
  /** What the app asked of the phone, in order. */
  calls: { name: string; options: unknown }[];
  /**
   * Something happens on the phone: `emit('Network.networkStatusChange', { connected: false })`.
   * Tells whether the app listened.
   */
  emit(event: string, data?: object): boolean;
}

export interface PhoneEvent {
  event: string;
  data: object;
}

export const withDefaults = (answers: PhoneAnswers) => ({ ...ANSWERS, ...answers });

/**
 * Lays the bridge into the window that an installed app finds there, with a phone made of answers
 * behind it. Browser tests run it inside the page: it must get by without anything of this file.
 */
export function layBridge({
  platform,
  answers,
  startedBy,
}: {
  platform: 'android' | 'ios';
  answers: Record<string, object>;
  /** The tap that has started the app. The phone keeps it for the first listener. */
  startedBy?: PhoneEvent;
}): Phone {
  const page = window as unknown as Record<string, object | undefined>;
  const calls: Phone['calls'] = [];
  const listeners: { event: string; tell: (data: object) => void }[] = [];
  // The keystore's one item lies as it does in a browser, so that a test can sign in either.
  const stored = () => Object.keys(localStorage).filter((key) => key.startsWith('store.'));
  const empty = () => stored().forEach((key) => localStorage.removeItem(key));
  const keystore: Record<string, (item: { data: string }) => object> = {
    internalGetItem: () => ({
      data: JSON.stringify(
        Object.fromEntries(
          stored().map((key) => [key.replace('store.', ''), localStorage.getItem(key)]),
        ),
      ),
    }),
    internalSetItem: ({ data }) => {
      empty();
      for (const [key, text] of Object.entries(JSON.parse(data) as Record<string, string>))
        localStorage.setItem(`store.${key}`, text);
      return {};
    },
    internalRemoveItem: () => ({ success: true, done: empty() }),
  };
  const names = Object.keys(answers);
  const header = (plugin: string) => ({
    name: plugin,
    methods: [
      { name: 'addListener', rtype: 'callback' },
      { name: 'removeListener', rtype: 'callback' },
      ...names
        .filter((name) => name.startsWith(`${plugin}.`))
        .map((name) => ({ name: name.slice(plugin.length + 1), rtype: 'promise' })),
    ],
  });
  const phone: Phone = {
    calls,
    emit: (event, data = {}) => {
      const listening = listeners.filter((one) => one.event === event);
      listening.forEach((one) => one.tell(data));
      return listening.length > 0;
    },
  };
  const bridge = {
    isNativePlatform: () => bridge.getPlatform() !== 'web',
    getPlatform: () => (page['androidBridge'] ? 'android' : page['webkit'] ? 'ios' : 'web'),
    PluginHeaders: [...new Set(names.map((name) => name.split('.')[0]))].map(header),
    nativePromise: (plugin: string, method: string, options: never) => {
      const name = `${plugin}.${method}`;
      calls.push({ name, options });
      const answer = keystore[method]?.(options) ?? answers[name];
      return 'error' in answer
        ? Promise.reject(Object.assign(new Error(String(answer['error'])), answer))
        : Promise.resolve(answer);
    },
    nativeCallback: (
      plugin: string,
      method: string,
      { eventName }: { eventName: string },
      tell: (data: object) => void,
    ) => {
      const event = `${plugin}.${eventName}`;
      const isFirst = !listeners.some((one) => one.event === event);
      if (method === 'addListener') listeners.push({ event, tell });
      if (isFirst && event === startedBy?.event) tell(startedBy.data);
      return Promise.resolve(event);
    },
  };
  page['phone'] = phone;
  page['Capacitor'] = Object.assign(page['Capacitor'] ?? {}, bridge);
  page['androidBridge'] = platform === 'android' ? {} : undefined;
  page['webkit'] = platform === 'ios' ? { messageHandlers: { bridge: {} } } : undefined;
  return phone;
}
