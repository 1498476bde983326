// From a press on "Принять" until the caller hears the first sound, beside a bare WebRTC link between the same pages;
// and from a press on a control until nothing more is heard or seen of its user.
import type { Page } from 'playwright-core';

import { report } from './table';
import { startApp, type App } from '../browser/browser';
import { watchLinks } from '../browser/callMedia';
import { ANYA, MAXIM } from '../browser/people';
import { button, press } from '../browser/steps';

const ROUNDS = 10;

let app: App;
let caller: Page;
let callee: Page;

/**
 * These names live in the pages: functions handed over to a page find them there as globals, and
 * this process never defines them.
 */
declare let tellOther: (word: object) => void;
declare let hearOther: (
  word: Partial<RTCSessionDescriptionInit & { way: RTCIceCandidate }>,
) => void;
declare let firstSoundAt: number | null;
declare let pressedAt: number;
declare const links: RTCPeerConnection[];
declare let cameLast: { sound: number; picture: number };

/** For a page: remembers when the first sound from the other side was played. */
const watchFirstSound = () => {
  // Asks every 2 ms whether samples have left the jitter buffer for playback, so the time found
  // can be late by about one such pause.
  const noteFirstSound = async (receiver: RTCRtpReceiver) => {
    let played = 0;
    while (!played) {
      await new Promise((resolve) => setTimeout(resolve, 2));
      const reports = await receiver.getStats();
      reports.forEach(({ jitterBufferEmittedCount = 0 }) => (played += jitterBufferEmittedCount));
    }
    // The page's own clock starts at its loading; adding the origin makes times of two pages
    // comparable.
    firstSoundAt = performance.timeOrigin + performance.now();
  };
  const Link = RTCPeerConnection;
  // The subclass stands in for the browser's own class, so links that the app opens by itself are
  // watched as well.
  globalThis.RTCPeerConnection = class extends Link {
    constructor(...options: ConstructorParameters<typeof Link>) {
      super(...options);
      this.addEventListener('track', ({ track, receiver }) => {
        if (track.kind === 'audio') void noteFirstSound(receiver);
      });
    }
  };
};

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
    // Without an argument the browser makes an offer or an answer, whichever the state of the link
    // calls for.
    await link.setLocalDescription();
    tellOther(link.localDescription!.toJSON());
  };
  // Set only on the answering side. An offer or candidate that arrives while the microphone is
  // still being opened waits for it.
  let isOpen: Promise<unknown>;
  Object.assign(globalThis, {
    /** The one who answers says so, and the other one offers. */
    async startBare() {
      // No button is pressed for the bare link, so its start counts as the press.
      Object.assign(globalThis, { pressedAt: performance.timeOrigin + performance.now() });
      tellOther({});
      isOpen = open();
    },
    async hearOther({ type, sdp, way }: { type?: RTCSdpType; sdp?: string; way?: object }) {
      // An empty word means that the other side has answered: this side opens its link and sends
      // the offer.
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
  for (const press of ['pointerup', 'keydown']) {
    // The event's own time is that of the input, before any handler ran. Listening in the capture
    // phase notes it even if a handler further down stops the event.
    const note = ({ timeStamp }: Event) =>
      Object.assign(globalThis, { pressedAt: performance.timeOrigin + timeStamp });
    addEventListener(press, note, true);
  }
};

/** For a page: the browser's made-up microphone only beeps now and then. */
const humWithoutEnd = () => {
  const { mediaDevices } = navigator;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  // A steady tone leaves no pauses of its own, so silence at the other end means that the
  // microphone is off. Requests without sound go to the browser unchanged.
  mediaDevices.getUserMedia = async (wanted) => {
    if (!wanted?.audio) return open(wanted);
    const context = new AudioContext();
    const hum = context.createOscillator();
    const microphone = context.createMediaStreamDestination();
    hum.connect(microphone);
    hum.start();
    return microphone.stream;
  };
};

/** For a page: the link of its call. The media server's client opens others to see what the browser can do. */
const openLink = () =>
  links.find(
    (link) =>
      link.connectionState === 'connected' &&
      link.getReceivers().some(({ track }) => track.kind === 'audio'),
  );

/** For a page: notes when sound and pictures came last. */
const watchArrivals = async () => {
  const now = () => performance.timeOrigin + performance.now();
  const link = openLink()!;
  // The link's own figures for loudness fade out over half a second: only listening tells.
  const context = new AudioContext();
  const ear = context.createAnalyser();
  // A short window, about 5 ms at 48 kHz: a longer one would still hold the tone after it has
  // ended.
  ear.fftSize = 256;
  const sounds = link.getReceivers().flatMap(({ track }) => (track.kind === 'audio' ? track : []));
  context.createMediaStreamSource(new MediaStream(sounds)).connect(ear);
  const heard = new Float32Array(ear.fftSize);
  let pictures = 0;
  cameLast = { sound: now(), picture: now() };
  for (;;) {
    ear.getFloatTimeDomainData(heard);
    if (heard.some((strength) => Math.abs(strength) > 0.01)) cameLast.sound = now();
    // A report without a frame count takes the last known one and so counts as nothing new.
    (await link.getStats()).forEach(({ type, framesReceived = pictures }) => {
      if (type !== 'inbound-rtp' || framesReceived <= pictures) return;
      cameLast.picture = now();
      pictures = framesReceived;
    });
    await new Promise((resolve) => setTimeout(resolve, 5));
  }
};

/**
 * The other page is passed as a function because the caller's page is opened before the callee's
 * exists.
 */
const openPage = async (userId: number, path: string, other: () => Page) => {
  const page = await app.openAs(userId, '/', { permissions: ['camera', 'microphone'] });
  await page.exposeFunction('tellOther', (word: object) =>
    other().evaluate((heard) => hearOther(heard), word),
  );
  await page.addInitScript(watchLinks);
  await page.addInitScript(watchFirstSound);
  await page.addInitScript(addBareLink);
  // Init scripts run only in documents loaded after they were added, so the page is loaded once
  // more.
  await page.goto(app.server.url + path);
  return page;
};

beforeAll(async () => {
  app = await startApp();
  caller = await openPage(ANYA, `/user/${MAXIM}`, () => callee);
  callee = await openPage(MAXIM, '/', () => caller);
}, 300_000);

afterAll(() => app.close());

/** Milliseconds; both pages read the same clock. */
const untilHeard = async (answer: () => Promise<unknown>) => {
  // Otherwise the time left from the round before would end the wait at once.
  await caller.evaluate(() => void (firstSoundAt = null));
  await answer();
  const heardAt = await caller.waitForFunction(() => firstSoundAt);
  return (await heardAt.jsonValue())! - (await callee.evaluate(() => pressedAt));
};

const inApp = async () => {
  // The ringing comes before the measured part, which starts with the press on the callee's page.
  // Both sides then leave the call so that the next round begins afresh.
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

/**
 * Sorts the given list in place; of ten times it takes the sixth smallest.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)];

test('an answered call is heard almost as soon as a bare link', async () => {
  const times = { app: [] as number[], bare: [] as number[] };
  for (let round = 0; round < ROUNDS; round++) {
    // The two kinds take turns, so a spell of slowness on the machine touches both.
    times.bare.push(await bare());
    times.app.push(await inApp());
  }
  report('Bare link: from the answer to the first sound', median(times.bare), 'ms');
  report('The same in the app', median(times.app), 'ms', median(times.bare) + 300);
});

/** Milliseconds from what the caller does until the last of it arrives. */
const untilGone = async (what: 'sound' | 'picture', turnOff: () => Promise<unknown>) => {
  // Something must be arriving first, or an old time would pass for the last one. Half a second of
  // nothing then settles it: with a press at 1000 and the last sound at 1080, the wait ends after
  // 1580 and the result is 80.
  await callee.waitForFunction((what) => Date.now() - cameLast[what] < 100, what);
  await turnOff();
  await callee.waitForFunction((what) => Date.now() - cameLast[what] > 500, what);
  const lastAt = await callee.evaluate((what) => cameLast[what], what);
  return lastAt - (await caller.evaluate(() => pressedAt));
};

test('whoever turns microphone or camera off is neither heard nor seen a moment later', async () => {
  // Has to be in place before the call asks for the microphone.
  await caller.evaluate(humWithoutEnd);
  await press(caller, 'Позвонить');
  await press(callee, 'Принять');
  // The function goes over as source text under its own name, because watchArrivals calls it by
  // that name inside the page.
  await callee.evaluate(`globalThis.openLink = ${openLink}`);
  await callee.waitForFunction('openLink()');
  // The watching never ends, so its promise is discarded; waiting for it would hang the test.
  await callee.evaluate(`void (${watchArrivals})()`);
  const use = (control: string) => button(caller, control).press('Enter');
  const times = { sound: [] as number[], picture: [] as number[] };
  for (let round = 0; round < ROUNDS; round++) {
    times.sound.push(await untilGone('sound', () => use('Выключить микрофон')));
    // The microphone goes back on for the next round, and the camera is turned on just to be
    // turned off again.
    await use('Включить микрофон');
    await use('Включить камеру');
    times.picture.push(await untilGone('picture', () => use('Выключить камеру')));
  }
  report('Microphone turned off: the last sound', median(times.sound), 'ms', 200);
  report('Camera turned off: the last picture', median(times.picture), 'ms', 200);
});
