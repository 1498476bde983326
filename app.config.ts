import type { ExpoConfig } from 'expo/config';

/**
 * What a deployment may set, each by the environment variable of the same name in capitals:
 * `socketUrl` by SOCKET_URL, `minWidth` of the media layout by MEDIA_LAYOUT_MIN_WIDTH.
 * Without any, the app talks to the local server.
 */
const SETTINGS = [
  'socketUrl',
  'smartCaptchaSiteKey',
  'smartCaptchaUrl',
  'smartCaptchaTestMode',
  'apiBaseUrl',
  'webBaseUrl',
  'shortLinkBaseUrl',
  'pushRegisterUrl',
  'pushUnregisterUrl',
  'pushAppName',
  'notificationSoundUrl',
  'clientLogUrl',
  'dorarPhotoUrl',
  'dorarVideoUrl',
  'maxMediaPerMessage',
  'maxStagedMedia',
  'maxImageBytes',
  'maxVideoBytes',
  'maxAudioBytes',
  'maxAudioDurationMs',
  'minAudioDurationMs',
  'maxVideoNoteDurationMs',
  'minVideoNoteDurationMs',
  'videoNoteDimension',
  'videoNoteBubbleRatio',
  'videoNoteBubbleMaxSize',
  'videoNoteGrowRatio',
  'videoNoteGrowMaxSize',
  'maxCameraVideoDurationMs',
  'foregroundResyncThresholdMs',
  'mediaPreviewSize',
];

const MEDIA_LAYOUT = [
  'maxWidthMobileRatio',
  'maxWidthDesktop',
  'maxHeightMobileRatio',
  'maxHeightDesktop',
  'minWidth',
  'minHeight',
  'extremeWideRatio',
  'extremeTallRatio',
  'fallbackRatio',
  'maxUpscaleFactor',
  'debugOverlay',
];

const variableOf = (name: string) => name.replace(/[A-Z]/g, '_$&').toUpperCase();

const valueOf = (text: string) => {
  if (text === 'true' || text === 'false') return text === 'true';
  return text.trim() !== '' && Number.isFinite(Number(text)) ? Number(text) : text;
};

const fromEnvironment = (names: string[], prefix = '') =>
  Object.fromEntries(
    names.flatMap((name) => {
      const text = process.env[prefix + variableOf(name)];
      return text ? [[name, valueOf(text)]] : [];
    }),
  );

/** Invitations and handles that people share open in the app. */
const links = () => {
  const address = process.env.SHORT_LINK_BASE_URL || process.env.SOCKET_URL || 'http://localhost';
  const { protocol, hostname: host } = new URL(address);
  if (protocol !== 'https:') return [];
  const data = ['/s/', '/u/'].map((pathPrefix) => ({ scheme: 'https', host, pathPrefix }));
  return [{ action: 'VIEW', autoVerify: true, data, category: ['BROWSABLE', 'DEFAULT'] }];
};

/** The local server has no certificate. Without a setting it is the one that an emulator sees. */
const hostsInClearText = () => {
  const addresses = SETTINGS.map((name) => process.env[variableOf(name)] ?? '');
  if (!process.env.SOCKET_URL) addresses.push('http://10.0.2.2');
  const unencrypted = addresses.filter((address) => address.startsWith('http://'));
  return [...new Set(unencrypted.map((address) => new URL(address).hostname))];
};

const config: ExpoConfig = {
  name: 'Зелори',
  slug: 'zelori',
  scheme: 'zelori',
  version: '1.0.0',
  platforms: ['android', 'web'],
  orientation: 'default',
  userInterfaceStyle: 'automatic',
  icon: './assets/icon.png',
  experiments: { reactCompiler: true, typedRoutes: false },
  android: {
    package: process.env.ANDROID_PACKAGE || 'app.zelori',
    adaptiveIcon: { foregroundImage: './assets/icon-front.png', backgroundColor: '#7947FF' },
    // Pushes need a project at Firebase. Without one the app builds and runs, but gets none.
    googleServicesFile:
      process.env.GOOGLE_SERVICES_FILE || './plugins/google-services.made-up.json',
    intentFilters: links(),
    permissions: ['android.permission.CAMERA', 'android.permission.RECORD_AUDIO'],
    blockedPermissions: [
      'android.permission.BLUETOOTH_ADMIN',
      'android.permission.BLUETOOTH_CONNECT',
      'android.permission.FOREGROUND_SERVICE_PHONE_CALL',
      'android.permission.READ_MEDIA_AUDIO',
      'android.permission.WRITE_CONTACTS',
      'android.permission.SYSTEM_ALERT_WINDOW',
      'android.permission.RECEIVE_BOOT_COMPLETED',
    ],
    // A backup would carry this device's identity and its cached messages to another phone.
    allowBackup: false,
  },
  web: { bundler: 'metro', output: 'single', favicon: './assets/favicon.png', lang: 'ru' },
  plugins: [
    ['expo-router', { root: './src/routes', sitemap: false }],
    'expo-secure-store',
    [
      'expo-splash-screen',
      {
        image: './assets/splash.png',
        backgroundColor: '#F9FAFB',
        dark: { image: './assets/splash.png', backgroundColor: '#0F1114' },
      },
    ],
    ['expo-build-properties', { android: { minSdkVersion: 26 } }],
    ['./plugins/clear-text.js', { hosts: hostsInClearText() }],
    './plugins/current-intent.js',
    './plugins/call-media.js',
    ['./plugins/storage-size.js', { megabytes: 50 }],
    ['expo-media-library', { granularPermissions: ['photo', 'video'] }],
    'expo-contacts',
    'expo-audio',
    ['expo-video', { supportsBackgroundPlayback: true }],
    'expo-screen-orientation',
    ['expo-notifications', { icon: './assets/notification.png', color: '#7947FF' }],
    '@react-native-firebase/app',
    // Below `expo-notifications`, or both claim the colour and the build stops.
    '@react-native-firebase/messaging',
    './plugins/one-push-service.js',
    ...(process.env.GOOGLE_SERVICES_FILE ? [] : ['./plugins/made-up-firebase.js']),
  ],
  extra: {
    ...fromEnvironment(SETTINGS),
    mediaLayout: fromEnvironment(MEDIA_LAYOUT, 'MEDIA_LAYOUT_'),
  },
};

export default config;
