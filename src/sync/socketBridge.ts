import { captureError } from '@/lib/clientLog';
import { Messenger } from '@/lib/messenger';
import { warnBg } from '@/lib/warnBg';
import { connectionActions } from '@/store/connectionSlice';
import type { AppStore } from '@/store/types';

import { handleServerEvent, parseServerEvent } from './serverEvents';

const report = (tag: string, error: unknown) => {
  warnBg(`socketBridge:${tag}`, error);
  captureError(error, 'socket');
};

/** Ties the socket client to the store for the life of the app. */
export const attachSocketBridge = (store: AppStore) => {
  const { dispatch } = store;
  Messenger.on('connect', () => dispatch(connectionActions.setStatus('connected')));
  Messenger.on('disconnect', () => dispatch(connectionActions.setStatus('disconnected')));
  Messenger.on('connect_error', () => dispatch(connectionActions.setStatus('error')));
  Messenger.on('message', (raw) => {
    const event = parseServerEvent(raw);
    if (!event) {
      const kind = raw === null ? 'null' : typeof raw;
      return report('parse', new Error(`socketBridge: malformed server event (${kind})`));
    }
    try {
      handleServerEvent(store, event);
    } catch (error) {
      // One bad event must not stop those after it.
      report(event.type, error);
    }
  });
};
