import {
  asFilledText,
  asId,
  asListOf,
  asNumber,
  asOneOf,
  asRecord,
  asText,
  orNull,
} from '@/lib/readers';
import { request } from '@/lib/request';
import { loadUnknownUsers } from '@/people/requests';
import type { AppThunk } from '@/store/types';
import type { Asked } from '@/store/useAnswer';

import type { CallMedia } from '../types';

const asEntry = asRecord({
  callId: asFilledText,
  /** "user" or "group"; others are shown, too, but nobody can be called back. */
  chatType: asText,
  /** The other one, or the group. */
  peerId: asId,
  callerId: asId,
  outcome: asText,
  media: asOneOf<CallMedia>('audio', 'video'),
  /** Milliseconds since the epoch. */
  createdAt: asNumber,
  durationMs: orNull(asNumber),
});

export type CallHistoryEntry = NonNullable<ReturnType<typeof asEntry>>;

const MOST_ENTRIES = 100;

/** Somebody whose history is switched off has an empty one. */
export const loadCallHistory =
  (limit = MOST_ENTRIES): AppThunk<Promise<Asked<CallHistoryEntry[]>>> =>
  async (dispatch) => {
    const { code, errors, fields, decided } = await request('callHistory', { limit });
    if (code === 'DISABLED') return { answer: [], decided };
    const entries = errors.length ? undefined : asListOf(asEntry)(fields.entries);
    if (!entries) return { answer: null, decided };
    const people = entries.filter(({ chatType }) => chatType === 'user');
    void dispatch(loadUnknownUsers(people.map(({ peerId }) => peerId)));
    return { answer: entries, decided };
  };
