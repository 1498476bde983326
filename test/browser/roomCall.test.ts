import { randomBytes } from 'node:crypto';

import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { devicesOn, isOff, watchDevices } from './devices';
import { ANYA, MAXIM } from './people';
import { button, press } from './steps';

let app: App;
beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const DEVICES = { permissions: ['camera', 'microphone'] };

/** Remembers every line for media that the page makes. */
const watchLines = () => {
  const lines: RTCPeerConnection[] = [];
  const Line = RTCPeerConnection;
  Object.assign(globalThis, {
    lines,
    RTCPeerConnection: class extends Line {
      constructor(configuration?: RTCConfiguration) {
        super(configuration);
        lines.push(this);
      }
    },
  });
};

/** The first one, between the two devices, comes to nothing. */
const breakDirectLink = () => {
  const { createOffer } = RTCPeerConnection.prototype;
  RTCPeerConnection.prototype.createOffer = async () => {
    RTCPeerConnection.prototype.createOffer = createOffer;
    throw new Error('No way');
  };
};

/** How many packets of sound or picture have arrived. */
const arrived = (page: Page, kind: 'audio' | 'video') =>
  page.evaluate(async (kind) => {
    const { lines } = globalThis as unknown as { lines: RTCPeerConnection[] };
    let packets = 0;
    for (const line of lines) {
      (await line.getStats()).forEach((entry) => {
        if (entry.type === 'inbound-rtp' && entry.kind === kind) packets += entry.packetsReceived;
      });
    }
    return packets;
  }, kind);

const arrives = async (page: Page, kind: 'audio' | 'video') => {
  const before = await arrived(page, kind);
  await expect.poll(() => arrived(page, kind)).toBeGreaterThan(before + 10);
};

/** The controls may have gone. */
const control = async (page: Page, name: string | RegExp) => {
  await button(page, name).focus();
  await press(page, name);
};

/** The media server starts anew: nobody is in a room, and no earlier grant counts. */
const restartRooms = () => {
  const { grants, open } = app.server.rooms;
  Object.assign(grants, { key: randomBytes(32) });
  for (const { peers } of open.values())
    for (const { socket } of peers.values()) socket.terminate();
};

test('without a direct link two people talk on, also when the media server starts anew', async () => {
  const [anya, maxim] = await Promise.all([
    app.openAs(ANYA, `/user/${MAXIM}`, DEVICES),
    app.openAs(MAXIM, '/', DEVICES),
  ]);
  for (const page of [anya, maxim]) {
    await page.evaluate(watchDevices);
    await page.evaluate(watchLines);
  }
  await anya.evaluate(breakDirectLink);
  await press(anya, 'Видеозвонок');
  await press(maxim, 'Принять');
  for (const page of [anya, maxim]) {
    await arrives(page, 'audio');
    await arrives(page, 'video');
  }

  await control(anya, 'Выключить камеру');
  await control(maxim, 'Выключить микрофон');
  await expect.poll(() => devicesOn(anya)).toEqual(['audio']);
  restartRooms();
  await anya.getByText('Переподключаемся…').waitFor();
  // What is off isn't even opened again.
  await expect.poll(() => devicesOn(maxim)).toEqual(['video']);
  await arrives(maxim, 'audio');
  await arrives(anya, 'video');
  expect(await devicesOn(anya)).toEqual(['audio']);
  await expect.poll(() => anya.getByText('Переподключаемся…').count()).toBe(0);

  await control(anya, 'Завершить звонок');
  await maxim.getByText('Звонок завершён').waitFor();
  for (const page of [anya, maxim]) await isOff(page);
});
