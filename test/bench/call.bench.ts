// From a press on "Принять" until the caller hears the first sound, beside a bare WebRTC link between the same pages.
import { execFileSync } from 'node:child_process';

import type { Page } from 'playwright-core';

import { printTable, report } from './table';
import { startApp, type App } from '../browser/browser';
import { watchLinks } from '../browser/callMedia';
import { ANYA, MAXIM } from '../browser/people';
import { press } from '../browser/steps';

const ROUNDS = 10;

let app: App;
let caller: Page;
let callee: Page;

declare let tellOther: (word: object) => void;
declare let hearOther: (
  word: Partial<RTCSessionDescriptionInit & { way: RTCIceCandidate }>,
) => void;
declare let firstSoundAt: number | null;
declare let pressedAt: number;

/** For a page: as little as two devices need to hear each other. */
const addBareLink = () => {
  let link: RTCPeerConnection;
  const open = async () => {
    link = new RTCPeerConnection();
    link.onicecandidate = ({ candidate }) => candidate && tellOther({ way: candidate.toJSON() });
    link.ontrack = ({ streams: [stream] }) => {
      const player = new Audio();
      player.srcObject = stream;
      void player.play();
    };
    const microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
    link.addTrack(microphone.getTracks()[0], microphone);
    return link;
  };
  const describe = async () => {
    await link.setLocalDescription();
    tellOther(link.localDescription!.toJSON());
  };
  let isOpen: Promise<unknown>;
  Object.assign(globalThis, {
    /** The one who answers says so, and the other one offers. */
    async startBare() {
      Object.assign(globalThis, { pressedAt: performance.timeOrigin + performance.now() });
      tellOther({});
      isOpen = open();
    },
    async hearOther({ type, sdp, way }: { type?: RTCSdpType; sdp?: string; way?: object }) {
      if (!type && !way) return open().then(describe);
      await isOpen;
      if (way) return link.addIceCandidate(way);
      await link.setRemoteDescription({ type: type!, sdp });
      if (type === 'offer') await describe();
    },
    endBare() {
      link.getSenders().forEach(({ track }) => track?.stop());
      link.close();
    },
  });
  addEventListener(
    'pointerup',
    ({ timeStamp }) => Object.assign(globalThis, { pressedAt: performance.timeOrigin + timeStamp }),
    true,
  );
};

const openPage = async (userId: number, path: string, other: () => Page) => {
  const page = await app.openAs(userId, '/', { permissions: ['microphone'] });
  await page.exposeFunction('tellOther', (word: object) =>
    other().evaluate((heard) => hearOther(heard), word),
  );
  await page.addInitScript(watchLinks);
  await page.addInitScript(addBareLink);
  await page.goto(app.server.url + path);
  return page;
};

beforeAll(async () => {
  execFileSync('script/page', { stdio: 'inherit' });
  app = await startApp();
  caller = await openPage(ANYA, `/user/${MAXIM}`, () => callee);
  callee = await openPage(MAXIM, '/', () => caller);
}, 300_000);

afterAll(async () => {
  await app.close();
  printTable();
});

/** Milliseconds; both pages read the same clock. */
const untilHeard = async (answer: () => Promise<unknown>) => {
  await caller.evaluate(() => void (firstSoundAt = null));
  await answer();
  const heardAt = await caller.waitForFunction(() => firstSoundAt);
  return (await heardAt.jsonValue())! - (await callee.evaluate(() => pressedAt));
};

const inApp = async () => {
  await press(caller, 'Позвонить');
  const time = await untilHeard(() => press(callee, 'Принять'));
  await press(caller, /^Завершить/);
  await press(callee, 'Закрыть');
  return time;
};

const bare = async () => {
  const run = (name: string) => (page: Page) => page.evaluate(`${name}()`);
  const time = await untilHeard(() => run('startBare')(callee));
  await Promise.all([caller, callee].map(run('endBare')));
  return time;
};

const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)];

test('an answered call is heard almost as soon as a bare link', async () => {
  const times = { app: [] as number[], bare: [] as number[] };
  for (let round = 0; round < ROUNDS; round++) {
    times.bare.push(await bare());
    times.app.push(await inApp());
  }
  report('Bare link: from the answer to the first sound', median(times.bare), 'ms');
  report('The same in the app', median(times.app), 'ms', median(times.bare) + 300);
});
