import type { AppThunk } from '@/store/types';

import type { CallMedia } from './types';

/** A call has no screen yet. As long as that is so none is placed: the other phone would ring for nothing. */
export const canCall = false;

interface Placed {
  /** Null when the call has begun. */
  error: string | null;
  /** The call that keeps the other one busy. */
  busyCallId?: string;
}

export const startCall =
  (
    _chatId: number,
    _media: CallMedia,
    _chatType: 'user' | 'group' = 'user',
  ): AppThunk<Promise<Placed>> =>
  async () => ({ error: 'UNAVAILABLE' });
