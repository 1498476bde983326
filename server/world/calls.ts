import type { CallMedia } from '@/calls/types';
import type { Attachment } from '@/messages/types';

import type { Chat, StoredMessage } from './records';
import { refFor, type World } from './world';

export interface Participant {
  /** The installation that takes part. */
  uuid: string;
  /** Its own name for the call, the same again when the first answer got lost. */
  clientCallId?: string;
  /** When it last told that it is still there; all times here are in milliseconds. */
  heardAt: number;
  /** Its line has broken since. An app that has died may come back and know nothing of the call. */
  isMissed?: boolean;
}

export interface Call {
  id: string;
  chat: Chat;
  caller: number;
  media: CallMedia;
  state: 'ringing' | 'active' | 'ended';
  endReason?: string;
  /** Counts what clients were told about the call, so that they know the latest. */
  seq: number;
  createdAt: number;
  /** When it stops ringing. */
  expiresAt: number;
  answeredAt?: number;
  /** Whose phones ring. */
  ringing: Set<number>;
  participants: Map<number, Participant>;
  /** Devices that fell silent, by person: they may come back. */
  lost: Map<number, string>;
  /** Devices whose place another one of the same person has taken. */
  replaced: Set<string>;
  /** Everybody who took part at some time. */
  talked: Set<number>;
  /** Between two devices, without the media server; for good once one of them has come anew. */
  isDirect: boolean;
  /** Made moderators in this call, in the order in which they were. */
  moderators: Set<number>;
  /** Shown to everybody. */
  spotlight: number | null;
  /** Taken out by a moderator, and not let in again. */
  removed: Set<number>;
  /** The message that stays of it. */
  lineId?: number;
}

type CallLine = Extract<Attachment, { type: 'call' }>;

export const callIn = ({ calls }: World, chat: Chat) =>
  [...calls.values()].find((call) => call.chat === chat && call.state !== 'ended');

/** A group can join from the first moment on, the other side of a one-to-one call only has to answer. */
export const canBeJoined = ({ chat, state }: Call) =>
  state === 'active' || (state === 'ringing' && chat.type === 'group');

/** Only one device of each person does. */
export const takesPart = ({ participants, lost }: Call, userId: number, uuid: string) =>
  (participants.get(userId)?.uuid ?? lost.get(userId)) === uuid;

export const callRecord = ({ id, media, participants, createdAt }: Call) => ({
  callId: id,
  media,
  participants: [...participants.keys()],
  createdAt,
});

/** The calls of somebody's chats, the latest first. Each has left its line there. */
export const callsOf = (world: World, userId: number) => {
  const byLine = new Map([...world.calls.values()].map((call) => [call.lineId, call]));
  return [...world.messages.values()]
    .flatMap((message) => {
      const line = message.attachments?.find(({ type }) => type === 'call');
      if (line?.type !== 'call' || !message.chat.members.has(userId)) return [];
      return [historyEntry(message, line, userId, byLine.get(message.id))];
    })
    .reverse();
};

const historyEntry = (
  { id, chat, from, date }: StoredMessage,
  { media, outcome, durationMs }: CallLine,
  viewer: number,
  call?: Call,
) => {
  const { chatId, chatType } = refFor(chat, viewer);
  // Whoever wasn't there has missed it, however long the others talked.
  const wasThere = !call || call.talked.has(viewer) || outcome !== 'completed';
  return {
    callId: call?.id ?? String(id),
    ...{ chatType, peerId: chatId, callerId: from, media },
    outcome: wasThere ? outcome : 'missed',
    durationMs: wasThere ? durationMs : undefined,
    createdAt: call?.createdAt ?? date * 1000 - (durationMs ?? 0),
  };
};
