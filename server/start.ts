/**
 * The local server. `requests/` checks and answers what clients ask, `live/` acts and tells everybody
 * whom it concerns, `world/` holds the data, and `content/` is what they begin with.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

import { Server } from 'socket.io';

import type { Attachment } from '@/messages/types';
import type { ChatRef } from '@/store/chatKey';

import type { Backend } from './backend';
import { clock } from './clock';
import { content as ownContent } from './content';
import type { Content } from './content/types';
import { Habits } from './habits/habits';
import type { ClientLogEvent } from './http/api';
import { httpServer, otherSockets, type PageSource } from './http/serve';
import { settleCalls } from './live/calls/calls';
import { CallFaults } from './live/calls/faults';
import { Companions } from './live/companions';
import { Connections } from './live/connections';
import { Faults } from './live/faults';
import { copyPosts } from './live/imports';
import { Pushes } from './live/pushes';
import { sendScheduled } from './live/scheduled';
import { checkHandshake, closeConnection, openConnection } from './live/session';
import { resolveMedia, sendMessage } from './live/talk';
import { publishVideos } from './live/videos';
import { Media } from './media';
import { serveRequests } from './requests/receive';
import { Rooms } from './rooms/rooms';
import { CaptchaTokens } from './session/captchaTokens';
import { SignInCodes } from './session/codes';
import { KeptState } from './session/keptState';
import { Tokens } from './session/tokens';
import { Uploads } from './uploads/uploads';
import { buildWorld } from './world/build';
import type { InvitationMode, NewMessage, StoredMessage } from './world/records';
import type { World } from './world/world';

const TOKEN_LIFE_SECONDS = 30 * 24 * 3600;
const REQUESTS_REMEMBERED = 1000;
const TICK_MS = 250;

export interface ServerOptions extends PageSource {
  /** 0 takes a free one. */
  port?: number;
  host?: string;
  /** Keeps complaints and client errors out of the terminal. */
  quiet?: boolean;
  content?: Content;
  invitations?: InvitationMode;
  /** Which liberties it takes; see `habits/mood.ts`. */
  habits?: string;
  tokenLifeSeconds?: number;
  /** Keeps people signed in over a restart. */
  stateFile?: string;
}

export interface ReceivedRequest {
  type: string;
  userId?: number;
  payload: unknown;
}

export interface LocalServer {
  url: string;
  port: number;
  faults: Faults;
  /** One line for each request that breaks the protocol: its type, and the field at fault. */
  complaints: string[];
  /** The latest requests, oldest first. */
  received: ReceivedRequest[];
  clientLog: ClientLogEvent[];
  world: World;
  media: Media;
  /** The media server of calls. */
  rooms: Rooms;
  pushes: Pushes;
  /** Signs a person in without the code. */
  tokenFor(userId: number): string;
  /** Sends every scheduled message now, as if its time had come. */
  sendScheduled(): void;
  /** Somebody writes in one of their chats, and all hear of it. */
  say(from: number, chat: ChatRef, message: string | Omit<NewMessage, 'from'>): StoredMessage;
  /** Resolves once clients have been told of all that has happened so far. */
  delivered(): Promise<void>;
  /** A message's media are ready later than the message; the list is the whole new one. */
  resolveMedia(messageId: number, attachments: Attachment[]): void;
  close(): Promise<void>;
}

export const startServer = async (options: ServerOptions = {}): Promise<LocalServer> => {
  const { port = 0, host = '127.0.0.1', quiet = false, content = ownContent } = options;
  const complaints: string[] = [];
  const received: ReceivedRequest[] = [];
  const clientLog: ClientLogEvent[] = [];

  const habits = new Habits(options.habits ?? process.env.HABITS);
  clock.aheadMs = habits.clockAheadMs;
  if (habits.names.length && !quiet) console.log(`Habits: ${habits.names.join(', ')}`);
  const kept = new KeptState(options.stateFile);
  const world = buildWorld(content);
  if (habits.has('bigIds')) world.beginIdsAt(2 ** 40);
  world.invitationMode = options.invitations ?? 'off';
  kept.restore(world);
  kept.save(world);

  const connections = new Connections();
  const rooms = new Rooms((error) => backend.complain(`media server: ${error.stack}`));
  const backend: Backend = {
    world,
    connections,
    media: new Media(),
    rooms,
    uploads: new Uploads(),
    companions: new Companions(),
    faults: new Faults(connections, () => publishVideos(backend), new CallFaults(rooms)),
    habits,
    pushes: new Pushes(habits),
    tokens: new Tokens(kept.signingKey, options.tokenLifeSeconds ?? TOKEN_LIFE_SECONDS),
    codes: new SignInCodes(),
    captchaTokens: new CaptchaTokens(),
    accountChanged: () => kept.save(world),
    complain: (line) => {
      complaints.push(line);
      if (!quiet) console.warn(`Malformed: ${line}`);
    },
    noteRequest: ({ person }, type, payload) => {
      received.push({ type, userId: person?.id, payload });
      if (received.length > REQUESTS_REMEMBERED) received.shift();
    },
    noteClientLog: (event) => {
      clientLog.push(event);
      if (!quiet && event.level === 'error') {
        console.warn(`Client error in ${event.area}: ${event.stack ?? event.message}`);
      }
    },
  };

  const http = createServer(httpServer(backend, options));
  const io = new Server(http, {
    cors: { origin: '*' },
    serveClient: false,
    // It would close the WebSockets of the others when they take a moment to open.
    destroyUpgrade: false,
  });
  // From here on nobody else listens, and an error that nobody hears ends the process.
  http.on('upgrade', (_, socket) => socket.on('error', () => socket.destroy()));
  http.on('upgrade', otherSockets(backend, options));
  const openWebSocket = io.engine.handleUpgrade.bind(io.engine);
  io.engine.handleUpgrade = (request, ...line) => {
    if (backend.faults.letsThrough(request)) openWebSocket(request, ...line);
  };
  io.of('/messenger')
    .use((socket, next) => {
      try {
        checkHandshake(socket);
        next();
      } catch (error) {
        backend.complain(`connect: ${(error as Error).message}`);
        next(error as Error);
      }
    })
    .on('connection', (socket) => {
      const connection = openConnection(backend, socket);
      serveRequests(backend, connection);
      socket.on('disconnect', () => closeConnection(backend, connection));
    });

  await new Promise<void>((resolve, reject) => {
    http.once('error', reject).listen(port, host, resolve);
  });
  const address = http.address() as AddressInfo;
  const ticks = setInterval(() => {
    sendScheduled(backend);
    settleCalls(backend);
    copyPosts(backend);
  }, TICK_MS);

  return {
    url: `http://${host}:${address.port}`,
    port: address.port,
    faults: backend.faults,
    complaints,
    received,
    clientLog,
    world,
    media: backend.media,
    rooms,
    pushes: backend.pushes,
    tokenFor: (userId) => backend.tokens.issue(userId),
    sendScheduled: () => sendScheduled(backend, Infinity),
    say: (from, ref, message) => {
      const chat = world.openChat(from, ref);
      if (!chat) throw new Error(`${from} has no chat with ${ref.chatType} ${ref.chatId}`);
      const content = typeof message === 'string' ? { text: message } : message;
      return sendMessage(backend, chat, { ...content, from });
    },
    delivered: () => connections.delivered(),
    resolveMedia: (messageId, attachments) => {
      const message = world.messages.get(messageId);
      if (!message) throw new Error(`There is no message ${messageId}`);
      resolveMedia(backend, message, attachments);
    },
    close: async () => {
      clearInterval(ticks);
      backend.companions.close();
      backend.faults.clear();
      http.closeAllConnections();
      await Promise.all([io.close(), backend.media.close(), rooms.close()]);
      backend.uploads.close();
    },
  };
};
