/*
 * Keeps the store in step with the socket client. A connect sets the status and, if it was made
 * with a token, sends everything that waited and asks for everything that may be out of date. Each
 * message is parsed and handed to its handler, and what goes wrong there is reported without
 * ending the stream. The order on connect matters: cursors are remembered first, then the status
 * changes, then the catching up starts. The repeated sync belongs to one connection, so a
 * disconnect stops it.
 */
import { resyncCallsOnReconnect } from '@/calls/control/resync';
import { loadTimeline } from '@/chats/timeline';
import { resubscribeTyping } from '@/chats/typing/subscriptions';
import { captureError } from '@/lib/clientLog';
import { keepTrying } from '@/lib/keepTrying';
import { Messenger } from '@/lib/messenger';
import { warnBg } from '@/lib/warnBg';
import { resumeDeletions } from '@/messages/deletion';
import { loadDrafts } from '@/messages/drafts/requests';
import { flushOutbox } from '@/messages/outbox/outbox';
import { resumeUploads } from '@/messages/outbox/resumeUploads';
import { loadScheduledMessages } from '@/messages/scheduled/requests';
import { relinkPushReceiver } from '@/notifications/registration/registration';
import { resubscribeOnline } from '@/people/online';
import { primeSessionOnce } from '@/session/connect';
import { storeConnectedToken } from '@/session/token';
import { connectionActions } from '@/store/connectionSlice';
import type { AppStore } from '@/store/types';

import { rememberCursors } from './catchUp/cursors';
import { syncOnReconnect } from './catchUp/syncOnReconnect';
import { handleServerEvent, parseServerEvent } from './serverEvents';

/**
 * The tag goes only to the background warning; captureError files every error from here under
 * 'socket'.
 */
const report = (tag: string, error: unknown) => {
  warnBg(`socketBridge:${tag}`, error);
  captureError(error, 'socket');
};

/**
 * Stops the repeated sync of the present connection. It does nothing until the first resync has
 * replaced it, so a disconnect may come earlier.
 */
let stopSweeping = () => {};

/** Brings everything up to date that may have changed while nobody listened. No step waits for another. */
const resync = ({ dispatch }: AppStore) => {
  // None of these calls is awaited, so all of them start in one go and in this order. What the
  // user has left undone goes out before the lists are asked for.
  dispatch(resumeUploads());
  dispatch(resumeDeletions());
  dispatch(flushOutbox());
  void dispatch(loadTimeline({ catchUp: true }));
  // One round may not fetch everything, so isComplete tells keepTrying how it went. The function
  // that comes back is kept for the disconnect.
  stopSweeping = keepTrying(async () => (await dispatch(syncOnReconnect())).isComplete);
  void dispatch(loadDrafts());
  void dispatch(loadScheduledMessages());
  resubscribeOnline();
  resubscribeTyping();
  dispatch(resyncCallsOnReconnect());
  dispatch(relinkPushReceiver());
  dispatch(primeSessionOnce());
};

/** Ties the socket client to the store for the life of the app. */
export const attachSocketBridge = (store: AppStore) => {
  const { dispatch } = store;
  Messenger.on('connect', () => {
    // Asks for the token of this very connection, since the app can also be connected anonymously;
    // then only the status changes.
    const isSignedIn = !!Messenger.getConnectedToken();
    if (isSignedIn) {
      void storeConnectedToken();
      // Before the first event: from the next one on, nobody could tell what was missed.
      rememberCursors(store);
    }
    // Set before resync, so that whatever the steps below trigger finds the store connected.
    dispatch(connectionActions.setStatus('connected'));
    if (isSignedIn) resync(store);
  });
  Messenger.on('disconnect', () => {
    // Without a connection another round of the sync would be pointless; the next connect starts a
    // new one.
    stopSweeping();
    dispatch(connectionActions.setStatus('disconnected'));
  });
  Messenger.on('connect_error', () => dispatch(connectionActions.setStatus('error')));
  Messenger.on('message', (raw) => {
    const event = parseServerEvent(raw);
    if (!event) {
      // The error names only the kind of the value and none of its contents. null is named apart
      // because typeof calls it an object.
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
