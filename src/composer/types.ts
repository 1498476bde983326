import type { Mention, TextEntity } from '@/messages/types';

export interface ComposerSendOptions {
  silent?: boolean;
  /** Unix seconds. */
  scheduleDate?: number;
}

/** The composer keeps its text until a promised answer is true. */
export type ComposerSend = (
  text: string,
  mentions?: Mention[],
  entities?: TextEntity[],
  options?: ComposerSendOptions,
) => void | Promise<boolean>;

export interface ComposerHandle {
  /** Brings the caret into the text, and the keyboard with it. */
  focus: () => void;
  /** Puts away the keyboard, or the panel in its place. Nothing is recorded while nobody sees it. */
  rest: () => void;
}
