import type * as CallKitTelecom from 'expo-callkit-telecom';

import type { CallScreen, SystemCall } from './callScreen.types';
import { keepEvents } from './keptEvents';

type Library = typeof CallKitTelecom;

/** Its channel for rings is called this and the sound's name. */
export const INCOMING_CHANNEL_PREFIX = 'expo_callkit_telecom_incoming';

/**
 * Rings come as pushes, which an app in front gets for itself: nothing would ring on the phone's screen, and
 * whoever waits for that would lose seconds. So this phone has no address that rings by itself.
 */
export const isVoipRingReady = () => false;

let hasCall = false;

const eventsOf = (library: Library) => {
  const events = keepEvents();
  /** By call. They are told once the call has gone. */
  const endings = new Map<string, SystemCall>();
  library.addCallSessionAddedListener(({ session }) => {
    hasCall = true;
    events.tell({ type: 'added', session });
  });
  library.addCallAnsweredListener(({ id, requestId }) =>
    events.tell({ type: 'answered', id, requestId }),
  );
  library.addCallEndedListener(({ id, session }) => endings.set(id, session));
  // A call that the phone refuses to take is told as ended first and as failed right after.
  library.addReportedCallEndedListener(({ id }) => endings.delete(id));
  library.addCallSessionRemovedListener(({ id }) => {
    const session = endings.get(id);
    endings.delete(id);
    hasCall = false;
    if (session) events.tell({ type: 'ended', id, session });
    events.tell({ type: 'removed', id });
  });
  library.addCallIntentReceivedListener(({ handle, handleType, hasVideo }) =>
    events.tell({ type: 'callIntent', handle, handleType, hasVideo }),
  );
  return events;
};

const callScreenOf = (library: Library): CallScreen => ({
  registerForRings: library.registerVoIPPush,
  reportIncoming: library.reportIncomingCall,
  activeCall: library.getActiveCallSession,
  startOutgoing: library.startOutgoingCall,
  reportConnected: library.reportOutgoingCallConnected,
  reportEnded: library.reportCallEnded,
  fulfillAnswer: library.fulfillIncomingCallConnected,
  failAnswer: library.failIncomingCallConnected,
  listen: eventsOf(library).listen,
  onAudioRouteChanged(listener) {
    const subscription = library.addAudioRouteChangedListener((route) => {
      // Of the sound of other calls it knows nothing, and says "earpiece".
      if (hasCall) listener(route);
    });
    return () => subscription.remove();
  },
  onVoipTokenUpdated(listener) {
    const subscription = library.addVoIPPushTokenUpdatedListener(() => listener());
    return () => subscription.remove();
  },
});

let callScreen: CallScreen | undefined;

/** Fails on a device without one. */
export const loadCallScreen = async () => {
  const library = await import('expo-callkit-telecom');
  callScreen ??= callScreenOf(library);
  return callScreen;
};
