// People for a group call who cost little: they all live in one page and send a moving picture. Only the first one
// watches those who use the app, or their cameras would stop sending.
import { readFileSync } from 'node:fs';

import type { Page } from 'playwright-core';

import type { App } from './browser';

/**
 * Runs as a classic script, so join and leave can be called by name from outside. Rooms are kept
 * by user id and stay listed after leaving, so nobody later becomes the first again. The first
 * must have joined before the next one starts, and it watches only what is published at that
 * moment, since nobody subscribes by default. The id also picks the colour: 10 gives a hue of 470,
 * which is 110 on the circle.
 */
const PAGE = `<!doctype html><script src="/media/livekit.js"></script><script>
  const rooms = {};
  const paint = (hue) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 180 });
    const pen = canvas.getContext('2d');
    let step = 0;
    setInterval(() => {
      pen.fillStyle = \`hsl(\${hue} 50% 40%)\`;
      pen.fillRect(0, 0, 320, 180);
      pen.fillStyle = '#fff';
      pen.fillRect((step += 7) % 300, 50, 20, 80);
    }, 100);
    return canvas.captureStream(10).getVideoTracks()[0];
  };
  const join = async (url, token, id) => {
    const room = (rooms[id] = new LivekitClient.Room());
    await room.connect(url, token, { autoSubscribe: false });
    if (Object.keys(rooms).length === 1) {
      for (const { trackPublications } of room.remoteParticipants.values()) {
        for (const publication of trackPublications.values()) publication.setSubscribed(true);
      }
    }
    await room.localParticipant.publishTrack(paint(id * 47), { source: 'camera', simulcast: false });
  };
  const leave = (id) => rooms[id].disconnect();
  LivekitClient.setLogLevel('silent');
</script>`;

export const openCrowd = async (app: App) => {
  const { media } = app.server;
  // The path is relative, so the tests have to be started from the project's root.
  const script = readFileSync('node_modules/livekit-client/dist/livekit-client.umd.js');
  // Must be there before the page opens, which asks for it under this name.
  media.add('livekit.js', { type: 'text/javascript', bytes: script });
  return app.open(media.add('crowd.html', { type: 'text/html', bytes: Buffer.from(PAGE) }));
};

/** Lets a user into a call. */
export const joinFromCrowd = async (app: App, crowd: Page, callId: string, userId: number) => {
  const { url, rooms } = app.server;
  const expiresAt = Date.now() + 3_600_000;
  const identity = `${userId}:crowd`;
  const token = rooms.grants.issue({
    identity,
    name: '',
    room: callId,
    canPublish: true,
    expiresAt,
  });
  // Turns http into ws, and https into wss. Join returns a promise, so this call ends only when
  // the camera has been published.
  await crowd.evaluate(`join('${url.replace('http', 'ws')}', '${token}', ${userId})`);
};

/**
 * The user must have joined through the same page, or there is no room to leave.
 */
export const leaveFromCrowd = (crowd: Page, userId: number) => crowd.evaluate(`leave(${userId})`);
