import { randomUUID } from 'node:crypto';

import { ANNA, GROUP, ILYA, startWorld } from './apps';
import { TestClient } from '../server/testClient';

interface Dial {
  to?: number;
  chatType?: 'user' | 'group';
  media?: 'audio' | 'video';
}

/** Илья, who calls the phones of others. Needs a page, which has a call screen from then on. */
export const startRinger = async () => {
  const server = await startWorld();
  const caller = new TestClient(server, server.tokenFor(ILYA));
  await caller.next('start');
  sessionStorage.setItem('call-screen', 'yes');
  const placed: string[] = [];

  /** The server may want to be told again. */
  const hangUp = async (callId: string, by = caller) => {
    while ((await by.ask('callHangup', { callId })).error === 'UNAVAILABLE') continue;
  };

  return {
    server,
    caller,
    hangUp,
    /** With what the phone is pushed when it rings, and when it is called off. */
    async call({ to = ANNA, chatType = 'user', media = 'audio' }: Dial = {}) {
      const isGroup = chatType === 'group';
      const chatId = isGroup ? GROUP.chatId : to;
      const dial = { chatId, chatType, media, clientCallId: randomUUID() };
      const { callId } = await caller.ask<{ callId: string }>('callStart', dial);
      placed.push(callId);
      const metadata = { callId, chatType, chatId: isGroup ? chatId : ILYA, media, seq: 1 };
      const times = { createdAt: Date.now(), expiresAt: Date.now() + 45_000 };
      return {
        callId,
        ring: {
          messageType: 'incomingCall',
          incomingCall: JSON.stringify({
            serverCallId: callId,
            hasVideo: media === 'video',
            caller: { id: String(ILYA), displayName: 'Илья' },
            metadata: { ...metadata, ...times, to: { userId: to } },
          }),
        },
        cancel: {
          messageType: 'cancelCall',
          cancelCall: JSON.stringify({ serverCallId: callId }),
        },
      };
    },
    async hangUpAll() {
      for (const callId of placed.splice(0)) await hangUp(callId);
    },
    async close() {
      caller.close();
      await server.close();
      expect(server.complaints).toEqual([]);
    },
  };
};

export type Ringer = Awaited<ReturnType<typeof startRinger>>;
