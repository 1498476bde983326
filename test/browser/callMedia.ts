// What really passes between the two pages of a call, as their browsers count it.
import type { Page } from 'playwright-core';

/** For a page: remembers its links, and when the first sound from the other side was played. */
export const watchLinks = () => {
  const opened: RTCPeerConnection[] = [];
  Object.assign(globalThis, { links: opened, firstSoundAt: null });
  const noteFirstSound = async (receiver: RTCRtpReceiver) => {
    let played = 0;
    while (!played) {
      await new Promise((resolve) => setTimeout(resolve, 2));
      const reports = await receiver.getStats();
      reports.forEach(({ jitterBufferEmittedCount = 0 }) => (played += jitterBufferEmittedCount));
    }
    Object.assign(globalThis, { firstSoundAt: performance.timeOrigin + performance.now() });
  };
  const Link = RTCPeerConnection;
  globalThis.RTCPeerConnection = class extends Link {
    constructor(...options: ConstructorParameters<typeof Link>) {
      super(...options);
      opened.push(this);
      this.addEventListener('track', ({ track, receiver }) => {
        if (track.kind === 'audio') void noteFirstSound(receiver);
      });
    }
  };
};

declare const links: RTCPeerConnection[];

/** What the page has got from the other side: how loud it has been in all, and how many pictures. */
export const received = (page: Page) =>
  page.evaluate(async () => {
    const total = { energy: 0, frames: 0 };
    for (const link of links) {
      (await link.getStats()).forEach(({ type, totalAudioEnergy = 0, framesReceived = 0 }) => {
        if (type !== 'inbound-rtp') return;
        total.energy += totalAudioEnergy;
        total.frames += framesReceived;
      });
    }
    return total;
  });
