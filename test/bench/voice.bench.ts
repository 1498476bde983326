// From a tap on a voice message to its first sound, beside a bare player in the same page.
import type { Page } from 'playwright-core';

import { report } from './table';
import { clipAddress } from '../../server/media';
import { startApp, type App } from '../browser/browser';
import { ANYA, MAXIM } from '../browser/people';

const CLIP = clipAddress('low-voice.m4a');
const ROUNDS = 25;
/** A bare player needs four or so, beside which a share says nothing. Nobody hears less than a frame. */
const FRAME_MS = 1000 / 60;

let app: App;
let page: Page;

beforeAll(async () => {
  app = await startApp();
}, 300_000);

afterAll(() => app.close());

declare let heard: (sound: Event) => void;
declare let took: Promise<number>;

/** Elements that stand in no document tell nobody else when they are heard. */
const addBarePlayer = (clip: string) => {
  Object.assign(window, { heard: () => {}, took: null });
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    this.addEventListener('playing', (sound) => heard(sound), { once: true });
    return play.call(this);
  };
  addEventListener('load', () => {
    const bare = new Audio(clip);
    bare.preload = 'auto';
    const button = document.createElement('button');
    button.id = 'bare';
    button.style.cssText =
      'position: fixed; z-index: 9; left: 0; top: 50%; width: 40px; height: 40px';
    button.onclick = () => (bare.paused ? void bare.play() : bare.pause());
    document.body.append(button);
  });
};

/** Milliseconds from the end of the touch until the clip is heard. */
const measure = async (button: string) => {
  const { x, y, width, height } = (await page.locator(button).last().boundingBox())!;
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2);
  await page.evaluate(() => {
    took = new Promise((resolve) => {
      const follow = (touch: Event) => {
        heard = (sound) => resolve(sound.timeStamp - touch.timeStamp);
      };
      addEventListener('touchend', follow, { once: true, capture: true });
    });
  });
  await tap();
  const ms = await page.evaluate(() => took);
  await tap();
  await page.waitForTimeout(150);
  return ms;
};

test('a loaded clip sounds as soon as with a bare player', async () => {
  const attachments = [{ type: 'audio' as const, url: CLIP, durationMs: 9000 }];
  app.server.say(MAXIM, { chatId: ANYA, chatType: 'user' }, { text: '', attachments });
  page = await app.openAs(ANYA, '/', { hasTouch: true });
  await page.addInitScript(addBarePlayer, CLIP);
  await page.goto(`${app.server.url}/chat/user/${MAXIM}`);
  const voice =
    '[id^=zl-msg-] [role=button]:is([aria-label^="Воспроизвести"], [aria-label="Пауза"])';
  await page.locator(voice).last().waitFor();

  const times = { app: [] as number[], bare: [] as number[] };
  for (let round = 0; round <= ROUNDS; round++) {
    const taken = { app: await measure(voice), bare: await measure('#bare') };
    // In the first round, both load their clip.
    if (!round) continue;
    times.app.push(taken.app);
    times.bare.push(taken.bare);
  }
  // The calmest counts: what else goes on in the machine is nobody's fault here.
  const [own, bare] = [Math.min(...times.app), Math.min(...times.bare)];
  report('first sound of a bare player', bare, 'ms');
  report('first sound of a voice message', own, 'ms', bare + FRAME_MS);
});
