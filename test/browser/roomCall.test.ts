/*
 * Holds calls between two real pages and breaks their links on purpose: the direct one, the media
 * server's sockets, or one person's whole network. Afterwards sound and picture must flow again,
 * and whatever was switched off must stay off. Some helpers run inside a page and replace browser
 * globals there, so they have to be in place before the call; others reach into the server's
 * rooms, which both tests share.
 */
import { randomBytes } from 'node:crypto';

import type { Page } from 'playwright-core';

import { startApp, type App } from './browser';
import { openForCalls, received, pressControl } from './callMedia';
import { devicesOn, isOff } from './devices';
import { ANYA, MAXIM } from './people';
import { button, isGone, press } from './steps';
import { signedTokens } from '../../server/session/signedTokens';

let app: App;
beforeAll(async () => (app = await startApp()));
afterAll(() => app.close());

const FAMILY = 101;
const AWAY = 'Переподключаемся…';

/** The first link, between the two devices, comes to nothing. */
const breakDirectLink = () => {
  const { createOffer } = RTCPeerConnection.prototype;
  RTCPeerConnection.prototype.createOffer = async () => {
    // The original is put back before the failure, so only the first offer fails and later
    // connections work.
    RTCPeerConnection.prototype.createOffer = createOffer;
    throw new Error('No way');
  };
};

/** For a page: the media server refuses it until `letIn`. */
const keepOut = () => {
  const Open = WebSocket;
  Object.assign(globalThis, { letIn: () => (globalThis.WebSocket = Open) });
  globalThis.WebSocket = class extends Open {
    constructor(url: string | URL, protocols?: string | string[]) {
      // Without its token the connection is refused by the server, so the app sees a genuine
      // failure. An address that has no such parameter passes unchanged.
      super(String(url).replace('access_token', 'no_token'), protocols);
    }
  };
};
/**
 * Exists only in the page, where the function given to `evaluate` runs.
 */
declare const letIn: () => void;

/**
 * Compares with the count at the time of the call, so media from before an interruption proves
 * nothing: from 240 it has to get past 250.
 */
const arrives = async (page: Page, kind: 'audio' | 'video') => {
  const { [kind]: before } = await received(page);
  await expect.poll(async () => (await received(page))[kind]).toBeGreaterThan(before + 10);
};

const inRooms = () =>
  [...app.server.rooms.open.values()].flatMap(({ peers }) => [...peers.values()]);
/**
 * The colon keeps user 1 from matching an identity that starts with 10. The result is undefined
 * while the user is in no room.
 */
const deviceOf = (userId: number) =>
  inRooms().find(({ grant }) => grant.identity.startsWith(`${userId}:`));

/** Until everybody has come back: before that, nobody is in a room and no earlier grant counts. */
const restartRooms = async () => {
  const before = inRooms();
  // A new random key makes every grant signed earlier invalid. It is set before the sockets are
  // closed, or a quick device could return with its old grant.
  Object.assign(app.server.rooms.grants, { signed: signedTokens(randomBytes(32)) });
  for (const { socket } of before) socket.terminate();
  // A returning device is a new object, so those still listed from before don't count.
  const back = () => inRooms().filter((device) => !before.includes(device));
  await expect.poll(() => back().length).toBe(before.length);
};

const isBack = (page: Page) => page.getByText(AWAY).waitFor(isGone);

const join = (userId: number, path: string) => openForCalls(app, userId, path);

test('without a direct link two people talk on, also when the media server starts anew', async () => {
  const [anya, maxim] = await Promise.all([join(ANYA, `/user/${MAXIM}`), join(MAXIM, '/')]);
  await anya.evaluate(breakDirectLink);
  await maxim.evaluate(keepOut);
  await press(anya, 'Видеозвонок');
  await press(maxim, 'Принять');
  const isAlone = anya.getByText('Соединение с Максим Дроздов…');
  await isAlone.waitFor();
  await maxim.evaluate(() => letIn());
  await isAlone.waitFor(isGone);
  for (const page of [anya, maxim]) {
    await arrives(page, 'audio');
    await arrives(page, 'video');
  }

  await pressControl(anya, 'Выключить камеру');
  await pressControl(maxim, 'Выключить микрофон');
  await expect.poll(() => devicesOn(anya)).toEqual(['audio']);
  await restartRooms();
  await isBack(anya);
  // What is off isn't even opened again.
  await expect.poll(() => devicesOn(maxim)).toEqual(['video']);
  // Each one is checked for what the other still sends: Anya has only her microphone on, Maxim
  // only his camera.
  await arrives(maxim, 'audio');
  await arrives(anya, 'video');
  expect(await devicesOn(anya)).toEqual(['audio']);

  await pressControl(anya, 'Завершить звонок');
  await maxim.getByText('Звонок завершён').waitFor();
  for (const page of [anya, maxim]) await isOff(page);
});

test('whoever loses the network finds the group still talking, and is as silent as they wish', async () => {
  const [anya, maxim] = await Promise.all([join(ANYA, `/chat/group/${FAMILY}`), join(MAXIM, '/')]);
  await press(anya, 'Групповой звонок');
  await press(maxim, 'Принять');
  await arrives(maxim, 'audio');

  await anya.context().setOffline(true);
  // Both of her connections are also closed from the server's side, the app's and the media
  // server's, so she doesn't have to find out by herself.
  app.server.faults.cut(ANYA);
  deviceOf(ANYA)?.socket.terminate();
  await anya.getByText(AWAY).waitFor();
  await pressControl(anya, 'Выключить микрофон');
  // Nobody tells her later that it has become a video call.
  await pressControl(maxim, 'Включить камеру');
  await button(maxim, 'Выключить камеру').waitFor();
  await anya.context().setOffline(false);
  await isBack(anya);
  await arrives(anya, 'audio');
  await arrives(anya, 'video');
  await button(anya, 'Включить микрофон').waitFor();
  // The microphone was switched off while she was away, and the room must know of it after her
  // return.
  expect([...deviceOf(ANYA)!.publications.values()].every(({ info }) => info.muted)).toBe(true);
  await pressControl(anya, 'Включить микрофон');
  await arrives(maxim, 'audio');
});
