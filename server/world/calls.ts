import type { CallMedia } from '@/calls/types';

import type { Chat } from './records';
import { refFor, type World } from './world';

interface Participant {
  /** The installation that takes part. */
  uuid: string;
  /** When it last told that it is still there; all times here are in milliseconds. */
  heardAt: number;
}

export interface Call {
  id: string;
  chat: Chat;
  caller: number;
  media: CallMedia;
  /** The caller's own name for it, the same again when the first answer got lost. */
  clientCallId: string;
  state: 'ringing' | 'active' | 'ended';
  endReason?: string;
  /** Counts what clients were told about the call, so that they know the latest. */
  seq: number;
  createdAt: number;
  /** When it stops ringing. */
  expiresAt: number;
  answeredAt?: number;
  participants: Map<number, Participant>;
  /** Made moderators in this call, in the order in which they were. */
  moderators: Set<number>;
  /** Shown to everybody. */
  spotlight: number | null;
  /** Taken out by a moderator, and not let in again. */
  removed: Set<number>;
}

export const callIn = ({ calls }: World, chat: Chat) =>
  [...calls.values()].find((call) => call.chat === chat && call.state !== 'ended');

/** A group can join from the first moment on, the other side of a one-to-one call only has to answer. */
export const canBeJoined = ({ chat, state }: Call) =>
  state === 'active' || (state === 'ringing' && chat.type === 'group');

export const callRecord = ({ id, media, participants, createdAt }: Call) => ({
  callId: id,
  media,
  participants: [...participants.keys()],
  createdAt,
});

/** The calls of somebody's chats, the latest first. Each has left its line there. */
export const callsOf = (world: World, userId: number) =>
  [...world.messages.values()]
    .flatMap(({ id, chat, from, date, attachments }) => {
      const line = attachments?.find((attachment) => attachment.type === 'call');
      if (!line || !chat.members.has(userId)) return [];
      const { chatId, chatType } = refFor(chat, userId);
      const { media, outcome, durationMs } = line;
      const call = { callId: String(id), chatType, peerId: chatId, callerId: from };
      return [{ ...call, media, outcome, durationMs, createdAt: date * 1000 }];
    })
    .reverse();
