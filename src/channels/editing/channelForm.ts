/** What stands in a channel's settings, and what of it is to be saved. */
import type { Channel } from '../types';

interface ChannelForm {
  title: string;
  description: string;
  commentsAllowed: boolean;
}

/** Whatever the user hasn't touched follows the channel, whoever changes it. */
export type Entries = Partial<ChannelForm>;

export const savedForm = (channel?: Channel): ChannelForm => ({
  title: channel?.title ?? '',
  description: channel?.description ?? '',
  commentsAllowed: channel?.commentsAllowed ?? true,
});

const trimmed = <T>(value: T) => (typeof value === 'string' ? value.trim() : value) as T;

/** Only what changes. */
export const changesIn = (entries: Entries, saved: ChannelForm): Entries =>
  Object.fromEntries(
    Object.entries(entries)
      .map(([name, value]) => [name, trimmed(value)] as const)
      .filter(([name, value]) => value !== trimmed(saved[name as keyof ChannelForm])),
  );

/** The server has taken those; what was entered meanwhile stays. */
export const withoutSaved = (entries: Entries, taken: Entries): Entries =>
  Object.fromEntries(
    Object.entries(entries).filter(([name, value]) => value !== taken[name as keyof ChannelForm]),
  );
