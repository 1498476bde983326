import type { Backend } from '../backend';
import { between, filledText, id, Malformed, optional, where } from '../check';
import { LONGEST_TEXT, type OutgoingMessage } from './messageFields';
import { chatType, refusal, sessionRequest, type Session } from './request';
import { addresseeOf, writingFaults } from '../live/outgoing';
import { attachmentsOf } from '../world/attachments';
import { scheduledRecord, type ScheduledMessage } from '../world/scheduled';
import { now } from '../world/world';

const FURTHEST = 365 * 24 * 3600;

export const scheduleDate = between(1, Infinity);

/** The client splits what is longer, except in comments. */
const newText = where(
  filledText,
  (text) => text.length > LONGEST_TEXT && `length is above ${LONGEST_TEXT}`,
);

const itemsReply = (...items: ScheduledMessage[]) => ({ items: items.map(scheduledRecord) });

const dateFault = (date: number) => {
  if (date <= now()) return 'SCHEDULE_DATE_PAST';
  return date > now() + FURTHEST ? 'SCHEDULE_DATE_TOO_FAR' : undefined;
};

/** Answers the request "message" when it names a time. */
export const schedule = (
  backend: Backend,
  author: number,
  message: OutgoingMessage,
  scheduleDate: number,
) => {
  if (message.postId) throw new Malformed('message.postId cannot be scheduled');
  // Refuses what the author couldn't send.
  attachmentsOf(backend.uploads, author, message.media);
  const { scheduled } = backend.world;
  const chat = addresseeOf(message);
  const faults = writingFaults(backend, author, chat);
  if (faults.length) return refusal(...faults);
  const fault = dateFault(scheduleDate);
  if (fault) return refusal(fault);
  if (scheduled.isFull(author, chat)) return refusal('SCHEDULE_LIMIT_REACHED');
  const { id } = scheduled.add({
    ...chat,
    from: author,
    scheduleDate,
    createdAt: now(),
    message,
  });
  return { status: true, scheduled: true, scheduledId: id, scheduleDate };
};

const own = ({ backend: { world }, person }: Session, scheduledId: number) =>
  world.scheduled.find(scheduledId, person.id);

export const scheduledRequests = {
  getScheduledMessages: sessionRequest(
    { chatId: optional(id), chatType: optional(chatType) },
    (chat, { backend: { world }, person }) => {
      if (!chat.chatId !== !chat.chatType) throw new Malformed('chatId and chatType go together');
      return itemsReply(...world.scheduled.of(person.id, chat));
    },
  ),

  editScheduledMessage: sessionRequest(
    { scheduledId: id, text: optional(newText), scheduleDate: optional(scheduleDate) },
    ({ scheduledId, text, scheduleDate }, session) => {
      if (!text && !scheduleDate) throw new Malformed('text and scheduleDate are missing');
      const item = own(session, scheduledId);
      if (!item) return refusal('SCHEDULE_NOT_FOUND');
      const fault = scheduleDate && dateFault(scheduleDate);
      if (fault) return refusal(fault);
      if (scheduleDate) item.scheduleDate = scheduleDate;
      // Formatting and mentions belonged to the old text.
      if (text) item.message = { ...item.message, text, entities: undefined, mentions: undefined };
      return itemsReply(item);
    },
  ),

  cancelScheduledMessage: sessionRequest({ scheduledId: id }, ({ scheduledId }, session) => {
    const item = own(session, scheduledId);
    if (!item) return refusal('SCHEDULE_NOT_FOUND');
    session.backend.world.scheduled.remove(scheduledId);
    return itemsReply(item);
  }),
};
