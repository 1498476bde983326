// Who reacted with what: the server's pages, and the list that shows them.
import { asIdText, isRecord } from '@/lib/readers';
import { formatChatTime } from '@/ui/format/time';

import { type ReactionKey, reactionOf } from './available';

export interface ReactorItem {
  userId: number;
  name: string | null;
  avatar: string | null;
  /** Mostly a known key, but the server may have more of them. */
  reaction: string;
  /** Unix seconds, 0 when unknown. */
  ts: number;
}

export interface ReactorsPage {
  items: ReactorItem[];
  offset: number;
  limit: number;
  hasMore: boolean;
}

/** `reaction` leaves out the others. The chat is the comment thread of a post or a story. */
export type ReactorsTarget = { reaction?: ReactionKey } & (
  | { kind: 'message'; messageId: number }
  | { kind: 'chat'; chatId: number; chatType: 'external-resource' }
);

const wholeOf = (value: unknown) => (Number.isFinite(value) ? Math.trunc(Number(value)) : null);
const textOf = (value: unknown) => (typeof value === 'string' && value) || null;

const reactorOf = (item: unknown): ReactorItem | null => {
  if (!isRecord(item)) return null;
  const userId = wholeOf(item.userId) ?? 0;
  const reaction = textOf(item.reaction);
  if (userId <= 0 || !reaction) return null;
  const { name, avatar, ts } = item;
  return { userId, name: textOf(name), avatar: textOf(avatar), reaction, ts: wholeOf(ts) ?? 0 };
};

export const parseReactorsPage = (reply: unknown): ReactorsPage | null => {
  if (!isRecord(reply) || reply.status !== true || !Array.isArray(reply.items)) return null;
  const items = reply.items.map(reactorOf).filter((item) => item !== null);
  return {
    items,
    offset: Math.max(0, wholeOf(reply.offset) ?? 0),
    limit: Math.max(1, wholeOf(reply.limit) ?? items.length),
    hasMore: reply.hasMore === true,
  };
};

type Params = Partial<Record<'messageId' | 'chatId' | 'chatType' | 'reaction', string>>;

/** From the parameters of the list's route. */
export const reactorsTarget = (params: Params): ReactorsTarget | null => {
  const reaction = reactionOf(params.reaction)?.key;
  const filter = reaction && { reaction };
  const messageId = asIdText(params.messageId);
  if (messageId) return { kind: 'message', messageId, ...filter };
  const chatId = asIdText(params.chatId);
  const { chatType } = params;
  if (!chatId || chatType !== 'external-resource') return null;
  return { kind: 'chat', chatId, chatType, ...filter };
};

export const reactorsTitle = (filter?: string) => {
  const reaction = reactionOf(filter);
  return reaction ? `${reaction.emoji} ${reaction.label}` : 'Реакции';
};

/** A row for each reaction of each person; also the row's key. */
export const reactorKey = ({ userId, reaction }: ReactorItem) => `${userId}:${reaction}`;

/** The list may have moved on the server, so that a page brings rows that are already here. */
export const appendReactors = (shown: readonly ReactorItem[], page: readonly ReactorItem[]) => {
  const keys = new Set(shown.map(reactorKey));
  const fresh = page.filter((item) => !keys.has(reactorKey(item)) && keys.add(reactorKey(item)));
  return [...shown, ...fresh];
};

export const reactionEmoji = (key: string) => reactionOf(key)?.emoji ?? key;

export const reactorName = ({ name }: ReactorItem) => name ?? 'Без имени';

export const reactorTime = (seconds: number) => (seconds > 0 ? formatChatTime(seconds) : '');
