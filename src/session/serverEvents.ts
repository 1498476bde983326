import { isRecord } from '@/lib/isRecord';
import { Messenger } from '@/lib/messenger';
import type { EventHandler } from '@/sync/serverEvents';

import { authActions } from './slice';

export const sessionEvents: Record<string, EventHandler> = {
  start({ data }, { dispatch }) {
    // A late one of a connection that has been given up would sign the user in again.
    if (!Messenger.getToken() || !isRecord(data) || typeof data.userId !== 'number') return;
    const role = typeof data.role === 'string' ? data.role : null;
    dispatch(authActions.sessionStarted({ userId: data.userId, role }));
  },
};
