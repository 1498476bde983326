/** Whole apps whose users call each other. In the place of sound, each keeps its line to the media server. */
import { EventEmitter } from 'node:events';

import {
  JoinRequest,
  SignalRequest,
  SignalResponse,
  WrappedJoinRequest,
  type LeaveRequest,
} from '@livekit/protocol';
import { WebSocket } from 'ws';

import { startClient } from './client';
import type { LocalServer } from '../server/start';

const PING_MS = 5000;
const TRIES = 3;

/** What a call needs of a room. Like the real one it comes back by itself, with the grant it has. */
export class SilentRoom extends EventEmitter {
  state = 'disconnected';
  remoteParticipants = new Map();
  localParticipant = {
    createTracks: () => Promise.reject(new Error('no microphone')),
    getTrackPublications: () => [],
  };
  private socket?: WebSocket;
  private address = '';

  async connect(url: string, token: string) {
    const wanted = new WrappedJoinRequest({ joinRequest: new JoinRequest().toBinary() });
    const request = Buffer.from(wanted.toBinary()).toString('base64url');
    this.address = `${url}/rtc/v1?access_token=${token}&join_request=${request}`;
    this.state = 'connecting';
    try {
      await this.open();
    } catch (error) {
      this.state = 'disconnected';
      throw error;
    }
  }

  private open() {
    return new Promise<void>((resolve, reject) => {
      const socket = (this.socket = new WebSocket(this.address));
      const ping = setInterval(() => {
        const message = { case: 'ping', value: BigInt(Date.now()) } as const;
        if (socket.readyState === socket.OPEN) {
          socket.send(new SignalRequest({ message }).toBinary());
        }
      }, PING_MS);
      let sentOut: LeaveRequest | undefined;
      socket.on('message', (bytes) => {
        const { message } = SignalResponse.fromBinary(bytes as Buffer);
        if (message.case === 'leave') sentOut = message.value;
        if (message.case !== 'join') return;
        this.state = 'connected';
        this.emit('signalConnected');
        resolve();
      });
      socket.on('error', reject);
      socket.on('close', () => {
        clearInterval(ping);
        reject(new Error('closed'));
        if (socket === this.socket && this.state === 'connected') void this.comeBack(sentOut);
      });
    });
  }

  private async comeBack(sentOut?: LeaveRequest) {
    this.state = 'reconnecting';
    for (let tries = 0; !sentOut && tries < TRIES; tries++) {
      if (
        await this.open().then(
          () => true,
          () => false,
        )
      )
        return;
    }
    if (this.state !== 'reconnecting') return;
    this.state = 'disconnected';
    this.emit('disconnected', sentOut?.reason);
  }

  async disconnect() {
    this.state = 'disconnected';
    const { socket } = this;
    this.socket = undefined;
    socket?.close();
  }
}

const HASTE = 20;
/** After that, connections miss the server's pings, which come at their own pace. */
const PING_MS_MOST = 45_000;

/** For devices and server alike, a minute is over in three seconds. */
export const letTimeFly = () => {
  const { now } = Date;
  const { setInterval, setTimeout } = globalThis;
  const begin = now();
  vi.spyOn(Date, 'now').mockImplementation(() => begin + HASTE * (now() - begin));
  const sooner =
    (start: typeof setTimeout | typeof setInterval) =>
    (act: () => void, ms = 0, ...values: []) =>
      start(act, ms < PING_MS_MOST ? ms / HASTE : ms, ...values);
  vi.stubGlobal('setInterval', sooner(setInterval));
  vi.stubGlobal('setTimeout', sooner(setTimeout));
};

export const openCaller = async (server: LocalServer, userId: number) => {
  vi.doMock('@/platform/calls/roomClient', async (original) => ({
    ...(await original<object>()),
    Room: SilentRoom,
  }));
  const client = await startClient(server, async () => ({
    ...(await import('@/calls/callMedia')),
    ...(await import('@/calls/control/acceptCall')),
    ...(await import('@/calls/control/chatCalls')),
    ...(await import('@/calls/control/leaving')),
    ...(await import('@/calls/control/moderation')),
    ...(await import('@/calls/control/reset')),
    ...(await import('@/calls/control/startCall')),
    ...(await import('@/calls/control/stateSync')),
    ...(await import('@/calls/slice')),
    ...(await import('@/lib/device')),
    ...(await import('@/sync/catchUp/resumeForeground')),
  }));
  const { api, dispatch, Messenger, state, store } = client;
  await client.openAs(userId);
  const uuid = await api.getDeviceUuid();
  const current = () => state().calls.current;

  // As the call's screen does. Nothing here can make a direct link: it gives way to the media server.
  store.subscribe(() => {
    const call = current();
    if (call) api.ensureCallMedia(store, call.callId);
  });

  return {
    ...client,
    userId,
    uuid,
    current,
    /** Whatever comes is lost, and the connection seems to be there still. */
    sleep: () => void Messenger.socket?.io.engine.transport.off('packet'),
    wake: () => void dispatch(api.resumeForeground()),
    async end() {
      await dispatch(api.resetCallsOnLogout());
      client.close();
    },
  };
};

export type Caller = Awaited<ReturnType<typeof openCaller>>;
