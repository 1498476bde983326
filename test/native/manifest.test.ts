/*
 * Generates the Android project with Expo in a copy of the sources and reads the result as text:
 * manifest, Kotlin files, resources and Gradle settings. Nothing is compiled, so the checks are
 * searches for strings and patterns, some of them in installed packages whose manifests the build
 * merges later. The project is generated twice into the same folder, first without settings and
 * then for another server and package. Each group's tests therefore rely on its own beforeAll
 * having run last.
 */
import { execFileSync } from 'node:child_process';
import { cpSync, existsSync, mkdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { resolve } from 'node:path';

import firebase from '../../firebase.json';
import { dependencies } from '../../package.json';

const PROJECT = resolve('.cache/native');
const SOURCES = [
  'app.config.ts',
  'firebase.json',
  'package.json',
  'tsconfig.json',
  'index.ts',
  'assets',
  'modules',
  'plugins',
];

/**
 * Names such as API_BASE_URL match as well. They are taken out of the environment, so that
 * settings of the machine cannot change what the tests see.
 */
const SETTINGS = /^(SOCKET_URL|ANDROID_PACKAGE|GOOGLE_SERVICES_FILE|\w+_BASE_URL)$/;

/** As `script/android` does it. */
const generate = (settings: Record<string, string> = {}) => {
  const env: NodeJS.ProcessEnv = { ...process.env, CI: '1' };
  for (const name of Object.keys(env).filter((name) => SETTINGS.test(name))) delete env[name];
  // Removed before each run, so that a file found later was made by this generation and not left
  // from an earlier one.
  rmSync(`${PROJECT}/android`, { recursive: true, force: true });
  // A failing command throws, which stops the group before its tests read anything.
  execFileSync('npx', ['expo', 'prebuild', '-p', 'android', '--no-install'], {
    cwd: PROJECT,
    env: { ...env, ...settings },
  });
};

const pathOf = (path: string) => `${PROJECT}/android/${path}`;
const read = (path: string) => readFileSync(pathOf(path), 'utf8');
const readManifest = () => read('app/src/main/AndroidManifest.xml');

const CALL_SERVICE =
  'modules/call-keeper/android/src/main/java/app/zelori/callkeeper/CallService.kt';
const PACKAGE = 'node_modules/expo-callkit-telecom/android/src/main';
/** Where the package for the phone's call screen has its texts. */
const callScreen = [
  'java/expo/modules/callkittelecom/IncomingCallActivity.kt',
  'java/expo/modules/callkittelecom/managers/CallNotificationManager.kt',
  'res/layout/activity_incoming_call.xml',
].map((path) => readFileSync(`${PACKAGE}/${path}`, 'utf8'));

const CLEAR_TEXT = 'app/src/main/res/xml/network_security_config.xml';

// A copy, so that an android/ folder that somebody works in stays as it is.
beforeAll(() => {
  rmSync(PROJECT, { recursive: true, force: true });
  mkdirSync(PROJECT, { recursive: true });
  for (const name of SOURCES) cpSync(name, `${PROJECT}/${name}`, { recursive: true });
  // The packages are linked, not copied, so the generator finds them from inside the copy.
  symlinkSync(resolve('node_modules'), `${PROJECT}/node_modules`);
});

describe('without settings', () => {
  // Filled in beforeAll, so it is still empty while the tests are being declared and may be read
  // only inside them.
  let manifest = '';

  beforeAll(() => {
    generate();
    manifest = readManifest();
  });

  /** The Android build merges these into the app's own. */
  const packageManifests = Object.keys(dependencies)
    .map((name) => `node_modules/${name}/android/src/main/AndroidManifest.xml`)
    .filter((path) => existsSync(path))
    .map((path) => readFileSync(path, 'utf8'));

  test('the app opens its own links and asks for no right that it has no use for', () => {
    expect(manifest).toContain('<data android:scheme="zelori"/>');
    // The remove mark makes the Android build drop a permission even where a package asks for it;
    // leaving it out of the app's manifest would not be enough.
    expect(manifest).toMatch(/SYSTEM_ALERT_WINDOW" tools:node="remove"/);
    expect(manifest).toMatch(/RECEIVE_BOOT_COMPLETED" tools:node="remove"/);
  });

  test('one package alone takes the pushes', () => {
    // The text before the first service is thrown away, and each later piece runs up to the next
    // one. Of those that listen for pushes, the ones the app's manifest removes are taken out, and
    // a single name must be left.
    const services = packageManifests
      .flatMap((text) => text.split('<service').slice(1))
      .filter((service) => service.includes('firebase.MESSAGING_EVENT'))
      .map((service) => /android:name="([\w.]+)"/.exec(service)?.[1] ?? '')
      .filter((name) => !manifest.includes(`${name}" tools:node="remove"`));
    expect(services).toEqual(['.ReactNativeFirebaseMessagingService']);
  });

  test('calls go on in the background, and may use there what the user has allowed', () => {
    const keeper = readFileSync('modules/call-keeper/android/src/main/AndroidManifest.xml', 'utf8');
    for (const type of ['microphone', 'camera']) {
      expect(keeper).toMatch(new RegExp(`foregroundServiceType="[^"]*${type}`));
      expect(keeper).toContain(`FOREGROUND_SERVICE_${type.toUpperCase()}"`);
    }
    // No closing brace may stand between the two calls, so both are in one block, with the setup
    // before React Native loads.
    expect(read('app/src/main/java/app/zelori/MainApplication.kt')).toMatch(
      /LiveKitReactNative\.setup\(this\)\s[^}]*loadReactNative\(this\)/,
    );
  });

  test('the phone may show a ring on its locked screen', () => {
    const needed = ['MANAGE_OWN_CALLS', 'POST_NOTIFICATIONS', 'USE_FULL_SCREEN_INTENT'];
    const ofCallScreen = packageManifests.find((text) => text.includes('IncomingCallActivity'));
    // Each permission comes from the call screen's package, so it is enough that the package asks
    // for it and the app does not remove it.
    for (const name of needed) {
      expect(ofCallScreen).toContain(`android.permission.${name}"`);
      expect(manifest).not.toMatch(new RegExp(`${name}" tools:node="remove"`));
    }
    // What comes while it is shown is for the handler of pushes, not for an app in front.
    const [ringing] = firebase['react-native'].android_background_activity_names;
    expect(ofCallScreen).toContain(`android:name="${ringing}"`);
  });

  test("the phone's call screen speaks Russian, and the app knows its notifications", () => {
    // Catches quoted texts of two or more characters after a text attribute, a description, an
    // else or an elvis operator. In android:text="Ответить" it captures Ответить.
    const text = /(?:android:text|contentDescription|description|else|\?:) ?=? ?"([^"]{2,})"/g;
    const texts = callScreen.flatMap((source) => [...source.matchAll(text)].map(([, own]) => own));
    // The count shows that the pattern still finds the texts; without it, a package written in
    // another way would pass the next check with an empty list.
    expect(texts.filter((own) => /[а-яё]/i.test(own)).length).toBeGreaterThan(8);
    expect(texts.filter((own) => /^[A-Z]/.test(own))).toEqual([]);
    for (const file of ['src/platform/calls/callScreen.ts', CALL_SERVICE]) {
      // The first such id in each file must also stand, quoted, in the package. If a file has
      // none, taking the result apart throws and the test fails.
      const [id] = /expo_callkit_telecom_\w+/.exec(readFileSync(file, 'utf8'))!;
      expect(callScreen.join()).toContain(`"${id}"`);
    }
    expect(callScreen.join()).toContain('"notification_icon"');
    // The package looks the icon up by name, so the generated project must contain a picture of
    // that name.
    expect(existsSync(pathOf('app/src/main/res/drawable-mdpi/notification_icon.png'))).toBe(true);
  });

  test('pushes come through the channel that the app sets up', () => {
    const { messaging_android_notification_channel_id: channel } = firebase['react-native'];
    const presentation = readFileSync('src/notifications/presentation.ts', 'utf8');
    expect(presentation).toContain(`MESSAGES_CHANNEL = '${channel}'`);
  });

  test('a restored app forgets what once started it, and takes over what is tapped now', () => {
    const activity = read('app/src/main/java/app/zelori/MainActivity.kt');
    // The new intent must be stored before the parent class handles it, as getIntent otherwise
    // goes on returning the one that started the activity.
    expect(activity).toMatch(/setIntent\(intent\)\s+super\.onNewIntent\(intent\)/);
    // A saved state means that the activity is being restored. The old intent has to be replaced
    // before the parent's onCreate, where it could be read.
    expect(activity).toMatch(
      /savedInstanceState != null[^}]+setIntent\([^}]+}[^}]+super\.onCreate/,
    );
  });

  test('where a package has another value for a setting, the app says which one holds', () => {
    const setting = /<meta-data\s[^>]*android:name=\s*"([^"]+)"[^>]*>/g;
    const ofPackages = packageManifests.flatMap((text) =>
      [...text.matchAll(setting)].map(([, name]) => name),
    );
    // Names set both by the app and by some package. The manifest merger stops the build when two
    // values differ, unless the app's entry carries tools:replace.
    const contested = [...manifest.matchAll(setting)].filter(([, name]) =>
      ofPackages.includes(name),
    );
    // Keeps the loop below from passing just because nothing was found.
    expect(contested.length).toBeGreaterThan(0);
    for (const [line] of contested) expect(line).toContain('tools:replace');
  });

  test('messages and the identity of the device stay out of backups', () => {
    expect(manifest).toContain('android:allowBackup="false"');
  });

  test('the key-value store has room for the cached chats', () => {
    expect(read('gradle.properties')).toContain('AsyncStorage_db_size_in_MB=50');
  });

  test('the app starts dark on a dark phone', () => {
    // Android takes values-night in dark mode. A colour that is missing gives undefined and fails
    // the comparison.
    const colorIn = (folder: string) =>
      /splashscreen_background">(.+)</.exec(read(`app/src/main/res/${folder}/colors.xml`))?.[1];
    expect([colorIn('values'), colorIn('values-night')]).toEqual(['#F9FAFB', '#0F1114']);
  });

  test('only the server on the computer that runs the emulator is reached in clear text', () => {
    expect(manifest).toContain('networkSecurityConfig="@xml/network_security_config"');
    expect(manifest).not.toContain('usesCleartextTraffic');
    expect(
      read(CLEAR_TEXT)
        .match(/<domain .+/g)
        ?.join(),
    ).toMatch(/^[^,]+>10\.0\.2\.2</);
  });
});

describe('a second build', () => {
  // Overwrites the project that the group above has read, so these tests must come after it.
  beforeAll(() => generate({ SOCKET_URL: 'https://chat.friends', ANDROID_PACKAGE: 'org.friends' }));

  test('is for the new server, and encrypts everything', () => {
    expect(readManifest()).toMatch(/android:host="chat\.friends" android:pathPrefix="\/s\/"/);
    expect(readManifest()).not.toContain('networkSecurityConfig');
    // Counts only because the android folder was removed first: the build before this one did have
    // the file.
    expect(existsSync(pathOf(CLEAR_TEXT))).toBe(false);
  });

  test('has its own package, for which the settings of the push service are, too', () => {
    expect(read('app/build.gradle')).toContain("applicationId 'org.friends'");
    expect(read('app/google-services.json')).toContain('"package_name": "org.friends"');
    // The Kotlin sources move to a folder that follows the package name, so changing the id in
    // Gradle alone would not pass.
    expect(existsSync(pathOf('app/src/main/java/org/friends/MainActivity.kt'))).toBe(true);
  });
});
