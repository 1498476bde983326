import { Messenger } from '@/lib/messenger';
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
import { chatFields, type ChatRef } from '@/store/chatKey';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { messageParts } from '../messageParts';
import { buildMessagePayload } from '../outbox/payload';
import { type MessagePart, trimMessage } from '../splitMessage';
import type { ScheduleErrorCode } from './rules';
import { scheduledActions, type ScheduledMessage, type ScheduledState } from './slice';

export type ScheduleResult =
  | { ok: true; scheduledId: number }
  /** `onlyMediaLeft`: the text and all that goes with it will be sent. */
  | { ok: false; error: ScheduleErrorCode; onlyMediaLeft?: boolean };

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

/** Looks in the server's list for a message whose answer was lost: who tries again would send it twice. */
const findAccepted =
  (
    scheduleDate: number,
    message: Payload,
    earlier: ScheduledState['items'],
  ): AppThunk<Promise<ScheduleResult | undefined>> =>
  async (dispatch, getState) => {
    if (!(await dispatch(loadScheduledMessages()))) return undefined;
    const found = Object.values(getState().scheduled.items).find(
      (item) =>
        !earlier[item.id] &&
        item.scheduleDate === scheduleDate &&
        (item.text ?? '') === message.text,
    );
    return found && { ok: true, scheduledId: found.id };
  };

/** Has one message sent at its time. */
const schedule =
  (chat: ChatRef, scheduleDate: number, message: Payload): AppThunk<Promise<ScheduleResult>> =>
  async (dispatch, getState) => {
    const { items: earlier, loaded } = getState().scheduled;
    const canTell = loaded && Messenger.isConnected();
    const reply = await request('message', { scheduleDate, message });
    if (reply.error && canTell) {
      return (await dispatch(findAccepted(scheduleDate, message, earlier))) ?? failure(reply);
    }
    const { status, scheduled, scheduledId, scheduleDate: setDate } = reply.fields;
    const isAccepted = status === true && scheduled === true && typeof scheduledId === 'number';
    if (!isAccepted) return failure(reply);
    const item: ScheduledMessage = {
      id: scheduledId,
      ...chat,
      scheduleDate: typeof setDate === 'number' ? setDate : scheduleDate,
      createdAt: Math.floor(Date.now() / 1000),
      silent: message.silent === true,
      text: message.text || null,
    };
    dispatch(scheduledActions.upsertMany([item]));
    return { ok: true, scheduledId };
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
    const results: ScheduleResult[] = [];
    const parts = messageParts(chatType, whole, uploads);
    for (const part of parts) {
      const onlyFirst = results.length ? {} : { replyTo, forward, noPreview };
      const outgoing = { chatId, chatType, silent, localId: randomUuid(), ...part, ...onlyFirst };
      const message = buildMessagePayload(outgoing, uploadsToMedia(part.uploads));
      const result = await dispatch(schedule({ chatId, chatType }, scheduleDate, message));
      if (!result?.ok) {
        taken?.giveBack();
        const isBegun = results.length > 0;
        const onlyMediaLeft = isBegun && parts.slice(results.length).every(({ text }) => !text);
        return { ok: false, error: result?.error ?? 'SCHEDULE_FAILED', onlyMediaLeft };
      }
      taken?.remove(part.uploads);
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

/** Only what is given changes. */
export const updateScheduledMessage =
  (
    scheduledId: number,
    { text, scheduleDate }: { text?: string; scheduleDate?: number },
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
