import type { ChatKey } from '@/store/chatKey';

/** The message that a clip belongs to. One in a forwarded message is known by its address alone. */
export interface ClipOrigin {
  chatKey?: ChatKey;
  /** Negative while the message is being sent. */
  messageId?: number;
  /** The author. */
  from?: number | null;
  /** As a forwarded message gives it, for an author who isn't known here. */
  authorName?: string | null;
  clientId?: string;
}

/** A playable voice message or video note. */
export interface Clip extends ClipOrigin {
  kind: 'audio' | 'videoNote';
  uri: string;
  /** 0 when unknown. */
  durationMs: number;
  posterUrl?: string;
}

export type ClipPhase = 'loading' | 'playing' | 'paused' | 'ended';

export type NowPlaying = Clip & { phase: ClipPhase };

type ClipIdentity = Pick<Clip, 'kind' | 'uri' | 'chatKey' | 'messageId'>;

const isChatBound = ({ chatKey, messageId = 0 }: Partial<ClipIdentity>) =>
  Boolean(chatKey) && messageId > 0;

/**
 * A forwarded quote shares its address with the message it came from, and an own message changes its id
 * when it has been sent, so neither alone tells two clips apart.
 */
export const isNowPlayingClip = (
  nowPlaying: ClipIdentity | null,
  kind: Clip['kind'],
  uri: string,
  chatKey?: ChatKey,
  messageId?: number,
) => {
  if (nowPlaying?.kind !== kind) return false;
  if (isChatBound(nowPlaying) && isChatBound({ chatKey, messageId })) {
    return nowPlaying.chatKey === chatKey && nowPlaying.messageId === messageId;
  }
  return Boolean(nowPlaying.chatKey) === Boolean(chatKey) && nowPlaying.uri === uri;
};

/** Only the bubble of the held clip sees its phase, and so only that one is drawn again. */
export const nowPlayingFor = <P extends ClipIdentity>(
  nowPlaying: P | null,
  kind: Clip['kind'],
  uri: string,
  chatKey?: ChatKey,
  messageId?: number,
) => (isNowPlayingClip(nowPlaying, kind, uri, chatKey, messageId) ? nowPlaying : null);
