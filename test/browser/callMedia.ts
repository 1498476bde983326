// What really passes between the two pages of a call, as their browsers count it.
import type { Page } from 'playwright-core';

import type { App } from './browser';
import { watchDevices } from './devices';
import { button } from './steps';

/** For a page: remembers its links. */
export const watchLinks = () => {
  const opened: RTCPeerConnection[] = [];
  Object.assign(globalThis, { links: opened });
  const Link = RTCPeerConnection;
  globalThis.RTCPeerConnection = class extends Link {
    constructor(...options: ConstructorParameters<typeof Link>) {
      super(...options);
      opened.push(this);
    }
  };
};

declare const links: RTCPeerConnection[];

/** Somebody with camera and microphone, of whom the test knows what is on and what arrives. */
export const openForCalls = async (app: App, userId: number, path: string) => {
  const page = await app.openAs(userId, path, { permissions: ['camera', 'microphone'] });
  await page.evaluate(watchLinks);
  await page.evaluate(watchDevices);
  return page;
};

/** By key: the controls hide from a finger, at once for a busy machine. */
export const pressControl = (page: Page, name: string | RegExp) =>
  button(page, name).last().press('Enter');

/** What the page has got from the others: how loud they have been in all, how many pictures, and packets of each kind. */
export const received = (page: Page) =>
  page.evaluate(async () => {
    const total = { energy: 0, frames: 0, audio: 0, video: 0 };
    for (const link of links) {
      (await link.getStats()).forEach((entry) => {
        if (entry.type !== 'inbound-rtp') return;
        const kind: 'audio' | 'video' = entry.kind;
        total.energy += entry.totalAudioEnergy ?? 0;
        total.frames += entry.framesReceived ?? 0;
        total[kind] += entry.packetsReceived;
      });
    }
    return total;
  });
