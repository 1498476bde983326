/*
 * Maps each POST path to the handler that answers it. The handlers here pass the body through a
 * check first, so a malformed one throws before the backend is touched, and then end in
 * `sendDone`, which settles the delay and the status. Photos and videos are left to the upload
 * handlers.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';

import type { Backend } from '../backend';
import {
  amount,
  anyRecord,
  exactly,
  filledText,
  id,
  matching,
  oneOf,
  optional,
  record,
  text,
} from '../check';
import { readBody, sendDone, sendNothing, signedIn } from './answer';
import { answerVideo, takePhoto } from './uploads';

const clientLogEvent = record({
  level: oneOf('error', 'warn', 'info'),
  area: filledText,
  message: text,
  context: optional(anyRecord),
  stack: optional(text),
  appVersion: filledText,
  platform: exactly('android'),
});

/**
 * Derived from the check, so the type can't drift from what is accepted.
 */
export type ClientLogEvent = ReturnType<typeof clientLogEvent>;

/**
 * The form that `toISOString` gives: three digits of milliseconds and a `Z`.
 */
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

type Handler = (
  backend: Backend,
  request: IncomingMessage,
  response: ServerResponse,
) => Promise<unknown>;

/** What answers a POST to the path. */
export const api: Record<string, Handler> = {
  '/api/clientLog': async (backend, request, response) => {
    // Comes before the body is read, so a stranger gets 401 whatever was sent.
    if (!signedIn(backend, request)) return sendNothing(response, 401);
    backend.noteClientLog(await readBody(request, clientLogEvent));
    await sendDone(backend, response);
  },

  '/api/push/register': async (backend, request, response) => {
    const { appId, deviceToken, userId } = await readBody(request, pushRegistration);
    // Registering never binds a receiver, it only keeps one: bound to 5 and registered by 5, it
    // stays 5; registered by 6, it becomes undefined.
    const bound = backend.world.pushDevices.get(appId)?.receiver;
    // Whoever used the device before must not go on getting pushes there.
    const receiver = bound === userId ? bound : undefined;
    backend.world.pushDevices.set(appId, { deviceToken, receiver });
    await sendDone(backend, response);
  },

  '/api/push/unregister': async (backend, request, response) => {
    // The whole registration has to pass the check, though only `appId` is used.
    const { appId } = await readBody(request, pushRegistration);
    backend.world.pushDevices.delete(appId);
    await sendDone(backend, response);
  },

  '/dorar/main/v1': takePhoto,
  '/dorar/video/v1': answerVideo,
};
