import type { Backend } from '../backend';
import { sendOutgoing, writingFaults } from './outgoing';
import type { ScheduledMessage } from '../world/scheduled';
import { now } from '../world/world';

/** Sends whatever was to go out by then. */
export const sendScheduled = (backend: Backend, until = now()) => {
  for (const item of backend.world.scheduled.takeDue(until)) sendOne(backend, item);
};

const sendOne = (backend: Backend, { id, from, message, chatId, chatType }: ScheduledMessage) => {
  const data = { scheduledId: id, chatId, chatType };
  if (writingFaults(backend, from, { chatId, chatType }).length) {
    const failure = { ...data, reason: 'SEND_REFUSED' };
    backend.connections.push(from, { type: 'scheduledMessageFailed', data: failure });
    return;
  }
  sendOutgoing(backend, from, message);
  backend.connections.push(from, { type: 'scheduledMessageSent', data });
};
