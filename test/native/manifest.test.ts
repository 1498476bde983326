import { execFileSync } from 'node:child_process';
import { cpSync, mkdirSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { resolve } from 'node:path';

const PROJECT = resolve('.cache/native');
const SOURCES = ['app.config.ts', 'package.json', 'tsconfig.json', 'index.ts', 'assets', 'plugins'];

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
});

test('messages and the identity of the device stay out of backups', () => {
  expect(manifest).toContain('android:allowBackup="false"');
});

test('the key-value store has room for the cached chats', () => {
  expect(gradle).toContain('AsyncStorage_db_size_in_MB=50');
});
