import { execFileSync } from 'node:child_process';
import { cpSync, existsSync, mkdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { resolve } from 'node:path';

import { dependencies } from '../../package.json';

const PROJECT = resolve('.cache/native');
const SOURCES = [
  'app.config.ts',
  'firebase.json',
  'package.json',
  'tsconfig.json',
  'index.ts',
  'assets',
  'plugins',
];

let manifest = '';
let gradle = '';

// A copy, so that an android/ folder that somebody works in stays as it is.
beforeAll(() => {
  rmSync(PROJECT, { recursive: true, force: true });
  mkdirSync(PROJECT, { recursive: true });
  for (const name of SOURCES) cpSync(name, `${PROJECT}/${name}`, { recursive: true });
  symlinkSync(resolve('node_modules'), `${PROJECT}/node_modules`);
  execFileSync('npx', ['expo', 'prebuild', '-p', 'android', '--no-install'], {
    cwd: PROJECT,
    env: { ...process.env, CI: '1' },
  });
  manifest = readFileSync(`${PROJECT}/android/app/src/main/AndroidManifest.xml`, 'utf8');
  gradle = readFileSync(`${PROJECT}/android/gradle.properties`, 'utf8');
});

test('the app opens its own links and asks for no right that it has no use for', () => {
  expect(manifest).toContain('<data android:scheme="zelori"/>');
  expect(manifest).toMatch(/SYSTEM_ALERT_WINDOW" tools:node="remove"/);
  expect(manifest).toMatch(/RECEIVE_BOOT_COMPLETED" tools:node="remove"/);
});

/** The Android build merges these into the app's own. */
const packageManifests = Object.keys(dependencies)
  .map((name) => `node_modules/${name}/android/src/main/AndroidManifest.xml`)
  .filter((path) => existsSync(path))
  .map((path) => readFileSync(path, 'utf8'));

test('one package alone takes the pushes', () => {
  const services = packageManifests
    .flatMap((text) => text.split('<service').slice(1))
    .filter((service) => service.includes('firebase.MESSAGING_EVENT'))
    .map((service) => /android:name="([\w.]+)"/.exec(service)?.[1] ?? '')
    .filter((name) => !manifest.includes(`${name}" tools:node="remove"`));
  expect(services).toEqual(['.ReactNativeFirebaseMessagingService']);
});

test('where a package has another value for a setting, the app says which one holds', () => {
  const setting = /<meta-data\s[^>]*android:name=\s*"([^"]+)"[^>]*>/g;
  const ofPackages = packageManifests.flatMap((text) =>
    [...text.matchAll(setting)].map(([, name]) => name),
  );
  const contested = [...manifest.matchAll(setting)].filter(([, name]) => ofPackages.includes(name));
  expect(contested.length).toBeGreaterThan(0);
  for (const [line] of contested) expect(line).toContain('tools:replace');
});

test('messages and the identity of the device stay out of backups', () => {
  expect(manifest).toContain('android:allowBackup="false"');
});

test('the key-value store has room for the cached chats', () => {
  expect(gradle).toContain('AsyncStorage_db_size_in_MB=50');
});
