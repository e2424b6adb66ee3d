/** The phone's answers to the app's calls. An answer with `error` makes the call fail. */
const ANSWERS = {
  'App.exitApp': {},
  'App.getInfo': { name: 'School', id: 'local.school', version: '4.2.0', build: '420' },
  'AppLauncher.openUrl': { completed: true },
  'AppUpdate.getAppUpdateInfo': { updateAvailability: 1 },
  'AppUpdate.openAppStore': {},
  'AppUpdate.performImmediateUpdate': { code: 0 },
  'CapacitorCookies.deleteCookie': {},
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
  'Filesystem.requestPermissions': { publicStorage: 'granted' },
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
  /** The app's calls to the phone, oldest first. */
  calls: { name: string; options: unknown }[];
  /**
   * Sends an event to the app: `emit('Network.networkStatusChange', { connected: false })`.
   * Returns whether the app listens to this event.
   */
  emit(event: string, data?: object): boolean;
}

export interface PhoneEvent {
  event: string;
  data: object;
}

export const withDefaults = (answers: PhoneAnswers) => ({ ...ANSWERS, ...answers });

/**
 * Adds Capacitor's bridge to the window, as in an installed app. The phone behind it gives the `answers`.
 * Browser tests run this function inside the page, so it can't use other code from this file.
 */
export function installBridge({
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
  const listeners: { event: string; callback: (data: object) => void }[] = [];
  // The values of the keystore are in localStorage, like in a browser, so tests can sign in the same way.
  const storedKeys = () => Object.keys(localStorage).filter((key) => key.startsWith('store.'));
  const clearStore = () => storedKeys().forEach((key) => localStorage.removeItem(key));
  const keystore: Record<string, (item: { data: string }) => object> = {
    internalGetItem: () => ({
      data: JSON.stringify(
        Object.fromEntries(
          storedKeys().map((key) => [key.replace('store.', ''), localStorage.getItem(key)]),
        ),
      ),
    }),
    internalSetItem: ({ data }) => {
      clearStore();
      for (const [key, text] of Object.entries(JSON.parse(data) as Record<string, string>))
        localStorage.setItem(`store.${key}`, text);
      return {};
    },
    internalRemoveItem: () => ({ success: true, done: clearStore() }),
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
      const listening = listeners.filter((listener) => listener.event === event);
      listening.forEach((listener) => listener.callback(data));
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
      callback: (data: object) => void,
    ) => {
      const event = `${plugin}.${eventName}`;
      const isFirst = !listeners.some((listener) => listener.event === event);
      if (method === 'addListener') listeners.push({ event, callback });
      if (isFirst && event === startedBy?.event) callback(startedBy.data);
      return Promise.resolve(event);
    },
  };
  page['phone'] = phone;
  page['Capacitor'] = Object.assign(page['Capacitor'] ?? {}, bridge);
  page['androidBridge'] = platform === 'android' ? {} : undefined;
  page['webkit'] = platform === 'ios' ? { messageHandlers: { bridge: {} } } : undefined;
  return phone;
}
