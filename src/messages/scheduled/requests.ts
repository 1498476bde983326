import {
  asFlag,
  asId,
  asListOf,
  asOpenRecord,
  asText,
  asTime,
  orNull,
  type Reader,
} from '@/lib/readers';
import { type Outcome, request } from '@/lib/request';
import { uploadsToMedia } from '@/media/uploads/outgoing';
import { editMediaReady } from '@/media/uploads/rules';
import { selectChatUploads } from '@/media/uploads/selectors';
import { takeUploads } from '@/media/uploads/takeUploads';
import { randomUuid } from '@/platform/randomUuid';
import { changeFor } from '@/store/change';
import { chatFields, type ChatRef } from '@/store/chatKey';
import { load } from '@/store/load';
import { askBefore, make } from '@/store/making';
import { needed } from '@/store/needed';
import { atLogout } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { messageParts } from '../messageParts';
import { buildMessagePayload } from '../outbox/payload';
import { type MessagePart, trimMessage } from '../splitMessage';
import type { ScheduleErrorCode } from './rules';
import { selectScheduledForChat } from './selectors';
import { scheduledActions, type ScheduledChanges, type ScheduledMessage } from './slice';

export type ScheduleResult =
  | { ok: true; scheduledId: number }
  /** `taken`: the server has the beginning, with so much of the text. */
  | { ok: false; error: ScheduleErrorCode; taken?: number };

interface MessageToSchedule extends ChatRef, MessagePart {
  /** Unix seconds, checked with `validateScheduleDate`. */
  scheduleDate: number;
  /** Where the media to go with it are staged. */
  mediaKey?: string;
  replyTo?: number;
  /** Ids of messages to forward. */
  forward?: number[];
  noPreview?: boolean;
  silent?: boolean;
}

const asItems = asListOf(
  asOpenRecord(
    {
      ...chatFields,
      id: asId,
      scheduleDate: asTime,
      createdAt: asTime,
      silent: asFlag,
      text: orNull(asText),
    },
    'id',
    'chatId',
    'chatType',
    'scheduleDate',
  ) as Reader<ScheduledMessage>,
);

/** None for refusals, and for replies that bring no list. */
const itemsIn = (reply?: Outcome) => (reply?.ok ? asItems(reply.fields.items) : undefined);

const failure = ({ errors }: Outcome): ScheduleResult => ({
  ok: false,
  error: errors[0] ?? 'SCHEDULE_FAILED',
});

type Payload = ReturnType<typeof buildMessagePayload>;

interface Accepted {
  scheduledId: number;
  /** Unlike the one that was asked for, if at all. */
  scheduleDate?: number;
}

const asAccepted: Reader<Accepted> = (value) => {
  const accepted = asAnswer(value);
  return accepted?.scheduled ? accepted : undefined;
};
const asAnswer = asOpenRecord(
  { scheduled: asFlag, scheduledId: asId, scheduleDate: asTime },
  'scheduled',
  'scheduledId',
);

/** Of whose messages this device knows that they are scheduled: none stands for another, however alike they look. */
const counted = new Set<number>();
/** Whoever has seen one in the list and schedules the same again wants both. */
const seen = new Set<number>();

export const scheduledSeen = (messages: readonly ScheduledMessage[]) =>
  messages.forEach(({ id }) => seen.add(id));

atLogout('scheduled', () => {
  counted.clear();
  seen.clear();
});

/** The list tells nothing of media. */
const isAlike = (item: ScheduledMessage, { text, silent }: Payload) =>
  (item.text ?? '') === text && (item.silent ?? !!silent) === !!silent;

/** Looks for it in the server's list when nobody answers. */
const watchForItem =
  (
    chat: ChatRef,
    scheduleDate: number,
    message: Payload,
    before?: readonly ScheduledMessage[],
  ): AppThunk<() => Promise<Accepted | null | undefined>> =>
  (dispatch, getState) => {
    const itemsNow = selectScheduledForChat(chat.chatId, chat.chatType);
    return async () => {
      if (!(await dispatch(loadScheduledMessages(chat)))) return undefined;
      const found = itemsNow(getState()).find(
        (item) =>
          before?.every(({ id }) => id !== item.id) &&
          !counted.has(item.id) &&
          // The server may send at full minutes alone.
          Math.abs(item.scheduleDate - scheduleDate) < 60 &&
          isAlike(item, message),
      );
      return found ? { scheduledId: found.id, scheduleDate } : null;
    };
  };

/** Has one message sent at its time. `before`: what was scheduled already, if that is known. */
const schedule =
  (
    chat: ChatRef,
    scheduleDate: number,
    message: Payload,
    before?: readonly ScheduledMessage[],
  ): AppThunk<Promise<ScheduleResult>> =>
  async (dispatch, getState) => {
    const { localId: _, ...what } = message;
    const items = selectScheduledForChat(chat.chatId, chat.chatType)(getState());
    const twins = items.filter((item) => seen.has(item.id) && isAlike(item, message));
    const reply = await dispatch(
      make(
        ['schedule', what, ...twins.map(({ id }) => id)],
        changeFor('message', { scheduleDate, message }, asAccepted, (accepted) =>
          scheduledActions.upsertMany([
            {
              id: accepted.scheduledId,
              ...chat,
              scheduleDate: accepted.scheduleDate ?? scheduleDate,
              createdAt: Math.floor(Date.now() / 1000),
              silent: message.silent === true,
              text: message.text || null,
            },
          ]),
        ),
        watchForItem(chat, scheduleDate, message, before),
        // By then, "in an hour" is another time.
        async (found) => {
          if (found.scheduleDate === scheduleDate) return found;
          const moved = await dispatch(updateScheduledMessage(found.scheduledId, { scheduleDate }));
          return moved?.ok ? found : undefined;
        },
      ),
    );
    if (!reply?.ok) return { ok: false, error: reply?.errors[0] ?? 'SCHEDULE_FAILED' };
    counted.add(reply.scheduledId);
    return { ok: true, scheduledId: reply.scheduledId };
  };

/**
 * Has the server send a message later. What takes several messages is handed over one by one, up to the
 * first that is refused; those before it stay scheduled. The result is that of the first message.
 */
export const scheduleMessage =
  (input: MessageToSchedule): AppThunk<Promise<ScheduleResult>> =>
  async (dispatch, getState) => {
    const { chatId, chatType, scheduleDate, mediaKey = '', silent } = input;
    const { replyTo, forward, noPreview } = input;
    const staged = selectChatUploads(mediaKey)(getState());
    if (!editMediaReady(staged)) return { ok: false, error: 'MEDIA_PENDING' };
    const uploads = staged.filter((item) => uploadsToMedia([item]).length);
    const whole = trimMessage(input);
    if (!whole.text && !uploads.length && !forward?.length) {
      return { ok: false, error: 'SCHEDULE_DATE_INVALID' };
    }

    const taken = dispatch(takeUploads(mediaKey));
    const chat = { chatId, chatType };
    // Not all that other devices have scheduled is known here.
    const before = itemsIn(await askBefore('getScheduledMessages', chat));
    const results: ScheduleResult[] = [];
    let textTaken = 0;
    const parts = messageParts(chatType, whole, uploads);
    for (const part of parts) {
      const onlyFirst = results.length ? {} : { replyTo, forward, noPreview };
      const outgoing = { chatId, chatType, silent, localId: randomUuid(), ...part, ...onlyFirst };
      const message = buildMessagePayload(outgoing, uploadsToMedia(part.uploads));
      const result = await dispatch(schedule(chat, scheduleDate, message, before));
      if (!result?.ok) {
        taken?.giveBack();
        const error = result?.error ?? 'SCHEDULE_FAILED';
        return { ok: false, error, taken: results.length ? textTaken : undefined };
      }
      taken?.remove(part.uploads);
      // Between the parts there is only white space.
      textTaken = input.text.indexOf(part.text, textTaken) + part.text.length;
      results.push(result);
    }
    return results[0];
  };

/** Of one chat or of all. */
export const loadScheduledMessages = needed((chat?: ChatRef) => async (dispatch) => {
  const fields = chat && { chatId: chat.chatId, chatType: chat.chatType };
  const { replaceForChat, replaceAll } = scheduledActions;
  const reply = await dispatch(
    load(request('getScheduledMessages', fields), (received) => {
      const items = itemsIn(received);
      if (!items) return [];
      return [fields ? replaceForChat({ ...fields, items }) : replaceAll(items)];
    }),
  );
  return !!reply?.decided;
});

export const updateScheduledMessage =
  (
    scheduledId: number,
    { text, scheduleDate }: ScheduledChanges,
  ): AppThunk<Promise<ScheduleResult>> =>
  async (dispatch, getState) => {
    const reply = await request('editScheduledMessage', {
      scheduledId,
      ...(text !== undefined && { text }),
      ...(scheduleDate !== undefined && { scheduleDate }),
    });
    const items = itemsIn(reply);
    if (!items) return failure(reply);
    // It may have been sent before the answer came.
    const isStillThere = ({ id }: ScheduledMessage) => !!getState().scheduled.items[id];
    dispatch(scheduledActions.upsertMany(items.filter(isStillThere)));
    return { ok: true, scheduledId };
  };

export const cancelScheduledMessage =
  (scheduledId: number): AppThunk<Promise<ScheduleResult>> =>
  async (dispatch, getState) => {
    const reply = await request('cancelScheduledMessage', { scheduledId });
    const result = itemsIn(reply) ? ({ ok: true, scheduledId } as const) : failure(reply);
    // Not found: it has been sent or cancelled meanwhile.
    const isGone = result.ok || result.error === 'SCHEDULE_NOT_FOUND';
    if (isGone) dispatch(scheduledActions.removed(scheduledId));
    return result;
  };
