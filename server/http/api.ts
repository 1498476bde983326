import type { IncomingMessage, ServerResponse } from 'node:http';

import type { Backend } from '../backend';
import {
  amount,
  anyRecord,
  exactly,
  filledText,
  id,
  Malformed,
  matching,
  oneOf,
  optional,
  record,
  text,
  type Check,
} from '../check';
import { readJson, sendNothing } from './answer';

const clientLogEvent = record({
  level: oneOf('error', 'warn', 'info'),
  area: filledText,
  message: text,
  context: optional(anyRecord),
  stack: optional(text),
  appVersion: filledText,
  platform: exactly('android'),
});

export type ClientLogEvent = ReturnType<typeof clientLogEvent>;

const timestamp = matching(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/, 'a UTC time');

const pushRegistration = record({
  appId: filledText,
  deviceToken: filledText,
  userId: id,
  createAt: timestamp,
  updateAt: timestamp,
  appName: filledText,
  deviceType: exactly('android'),
  appVersion: filledText,
  timezone: amount,
});

const readBody = <T>(request: IncomingMessage, check: Check<T>) => {
  if (request.headers['content-type'] !== 'application/json') {
    throw new Malformed('Content-Type is not application/json');
  }
  return readJson(request, check);
};

type Handler = (
  backend: Backend,
  request: IncomingMessage,
  response: ServerResponse,
) => Promise<unknown>;

/** What answers a POST to the path. */
export const api: Record<string, Handler> = {
  '/api/clientLog': async ({ tokens, noteClientLog }, request, response) => {
    const [, token = ''] = /^Bearer (.+)$/.exec(request.headers.authorization ?? '') ?? [];
    if (!tokens.read(token)) return sendNothing(response, 401);
    noteClientLog(await readBody(request, clientLogEvent));
    sendNothing(response, 204);
  },

  '/api/push/register': async ({ world }, request, response) => {
    const { appId, deviceToken, userId } = await readBody(request, pushRegistration);
    const bound = world.pushDevices.get(appId)?.receiver;
    // Whoever used the device before must not go on getting pushes there.
    const receiver = bound === userId ? bound : undefined;
    world.pushDevices.set(appId, { deviceToken, receiver });
    sendNothing(response, 204);
  },

  '/api/push/unregister': async ({ world }, request, response) => {
    const { appId } = await readBody(request, pushRegistration);
    world.pushDevices.delete(appId);
    sendNothing(response, 204);
  },
};
