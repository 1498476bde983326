// What the browser tests share: the local server with the built page, and a Chromium to open it in.
import { execFileSync } from 'node:child_process';

import {
  chromium,
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  type Page,
} from 'playwright-core';

import { startServer, type LocalServer } from '../../server/start';
import { WAIT_MS } from '../patience.mts';

export const PHONE = { width: 412, height: 915 };
export const TABLET = { width: 1280, height: 800 };
/** The same, turned. */
export const STANDING = { width: 800, height: 1280 };

export interface App {
  server: LocalServer;
  /**
   * Opens the app in a window of its own, as a new visitor; fails the test on an error in the console. What a test
   * opens closes with it.
   */
  open(path?: string, options?: BrowserContextOptions): Promise<Page>;
  /** The same for somebody who is signed in. */
  openAs(userId: number, path?: string, options?: BrowserContextOptions): Promise<Page>;
  close(): Promise<void>;
}

/** Since the test began. */
const opened: BrowserContext[] = [];

beforeEach(() => void opened.splice(0));
// A window that nobody needs any more goes on with all that the server tells, and slows the next test down.
afterEach(() => Promise.all(opened.map((context) => context.close())));

/**
 * The browser's own complaints: a test takes the network away or has an upload or a line for media refused;
 * without a screen it draws WebGL slowly.
 */
const FOREIGN = [
  'ERR_INTERNET_DISCONNECTED',
  'status of 500',
  'status of 401',
  '/rtc/v1',
  'GL Driver Message',
];

/**
 * Each window would come with a page of Chromium's own for its address bar, which takes as long as the app. This
 * replaces Playwright's list, so what matters of that is here, too.
 */
const SWITCHED_OFF = [
  'WebUIOmniboxPopup',
  'WebUIOmniboxAimPopup',
  'SpareRendererForSitePerProcess',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'ThirdPartyStoragePartitioning',
];

export const startApp = async (): Promise<App> => {
  const server = await startServer({ port: 0, pageDir: '.cache/page', quiet: true });
  const executablePath = execFileSync('script/chromium', { encoding: 'utf8' }).trim();
  const browser: Browser = await chromium.launch({
    executablePath,
    args: [
      // A made-up camera and microphone; few pictures, for they cost most of a call. A test says whether they are allowed.
      '--use-fake-device-for-media-stream=fps=10',
      `--disable-features=${SWITCHED_OFF}`,
    ],
  });
  const troubles: string[] = [];

  const app: App = {
    server,
    async open(path = '/', options = {}) {
      const context = await browser.newContext({ viewport: PHONE, locale: 'ru-RU', ...options });
      context.setDefaultTimeout(WAIT_MS);
      opened.push(context);
      const page = await context.newPage();
      page.on('console', (message) => {
        const isOwn = !FOREIGN.some((words) => message.text().includes(words));
        if (isOwn && ['error', 'warning'].includes(message.type())) troubles.push(message.text());
      });
      page.on('pageerror', (error) => troubles.push(String(error)));
      await page.goto(server.url + path);
      return page;
    },
    openAs(userId, path, options) {
      const session = { name: 'secure:auth_jwt', value: server.tokenFor(userId) };
      const origins = [{ origin: server.url, localStorage: [session] }];
      return app.open(path, { storageState: { cookies: [], origins }, ...options });
    },
    async close() {
      await browser.close();
      await server.close();
      expect(troubles, 'errors and warnings in the console').toEqual([]);
      expect(server.complaints, 'malformed requests').toEqual([]);
    },
  };
  return app;
};
