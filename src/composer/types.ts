import type { Mention, TextEntity } from '@/messages/types';

export interface ComposerSendOptions {
  silent?: boolean;
  /** Unix seconds. */
  scheduleDate?: number;
}

/** A promised answer tells how much of the text has gone; the composer gets back the rest. */
export type ComposerSend = (
  text: string,
  mentions?: Mention[],
  entities?: TextEntity[],
  options?: ComposerSendOptions,
) => void | Promise<number>;

export interface ComposerHandle {
  /** Brings the caret into the text, and the keyboard with it. */
  focus: () => void;
  /** Puts away the keyboard, or the panel in its place. Nothing is recorded while nobody sees it. */
  rest: () => void;
}
