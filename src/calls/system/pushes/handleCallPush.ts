/** Rings the phone for a push. It may come while there is neither a screen nor a session. */
import { captureCallDiag } from '@/lib/clientLog';
import { warnBg } from '@/lib/warnBg';
import { loadCallScreen } from '@/platform/calls/callScreen';
import type { CallScreen, IncomingCallEvent } from '@/platform/calls/callScreen.types';
import { getPushPermissionStatus, setBackgroundHandler } from '@/platform/push/pushMessaging';
import { loadSession } from '@/session/token';
import type { AppStore } from '@/store/types';
import { restoreUnseen } from '@/sync/foregroundResync';

import { addresseeOf, asWhole, ringAddresseeVerdict } from '../rules';
import { parseCallPush } from './parseCallPush';
import { captureRingEnvironment } from './ringEnvironment';
import { cancelRing } from '../systemCalls';

type Session = Awaited<ReturnType<typeof loadSession>>;
/** Gets the app ready for a ring, which it takes over as soon as it knows who is signed in. */
type Restore = () => Promise<void>;

/** Pushes that were held up arrive together, in any order. */
const TOGETHER_MS = 3000;

/** When calls were called off, by their ids. */
const cancelledAt = new Map<string, number>();

/** An earlier ring may have been called off, and this be the next one of the same call. */
const isCancelledSince = (callId: string, time: number) =>
  (cancelledAt.get(callId) ?? -Infinity) >= time;

/** What can't be read may be a session all the same: then the phone rings rather than stays silent. */
const shouldRaiseBackgroundRing = (event: IncomingCallEvent, session: Session) => {
  if (session.status !== 'session') return session.status === 'unavailable';
  const ring = {
    from: { userId: asWhole(event.caller.id) ?? null },
    toUserId: addresseeOf(event.metadata),
  };
  return ringAddresseeVerdict(ring, session.userId, false) === 'mine';
};

const endRinging = async (screen: CallScreen, serverCallId: string) => {
  const active = await screen.activeCall();
  const event = active?.incomingCallEvent as Partial<IncomingCallEvent> | undefined;
  const isShown = event?.serverCallId === serverCallId;
  // One that was answered goes on.
  if (isShown && active?.status !== 'ringing') return;
  // First, or the app would take over the ring that ends on the phone's screen.
  cancelRing(serverCallId);
  if (!active || !isShown) return;
  await screen.reportEnded(active.id, 'unanswered');
  captureCallDiag('info', `callPush:cancelled:${serverCallId}`, { callId: serverCallId });
};

const cancel = async (screen: CallScreen, serverCallId: string) => {
  try {
    await endRinging(screen, serverCallId);
  } catch (error) {
    warnBg('callPush.cancel', error);
  }
};

const ring = async (
  screen: CallScreen,
  event: IncomingCallEvent,
  arrivedAt: number,
  restore: Restore,
) => {
  const { serverCallId: callId, hasVideo } = event;
  const session = await loadSession().catch((error): Session => {
    warnBg('callPush.loadSession', error);
    return { status: 'unavailable' };
  });
  if (!shouldRaiseBackgroundRing(event, session)) {
    const context = { callId, session: session.status };
    return captureCallDiag('info', `callPush:notAddressed:${callId}`, context);
  }
  if (isCancelledSince(callId, arrivedAt - TOGETHER_MS)) return;

  // First of all: whatever else the phone is asked for would hold it up.
  const reported = screen.reportIncoming(event);
  const restored = restore();
  const permission = getPushPermissionStatus();
  try {
    await reported;
    const context = { callId, hasVideo, notifPermission: await permission };
    captureCallDiag('info', `callPush:reported:${callId}`, context);
  } catch (error) {
    warnBg('callPush.reportIncomingCall', error);
    const detail = error instanceof Error ? error.message : String(error);
    const context = { callId, detail, notifPermission: await permission };
    captureCallDiag('warn', `callPush:reportRefused:${callId}`, context);
  }
  void captureRingEnvironment(callId);
  // The phone lets the app run until then, and from then on for the call.
  await restored;
};

export const handleCallPush = async (data: unknown, restore: Restore = async () => {}) => {
  const push = parseCallPush(data);
  if (!push) return;
  const arrivedAt = Date.now();
  if (push.kind === 'cancel') cancelledAt.set(push.serverCallId, arrivedAt);
  let screen: CallScreen;
  try {
    screen = await loadCallScreen();
  } catch (error) {
    warnBg('callPush.loadLib', error);
    return captureCallDiag('warn', `callPush:libMissing:${push.kind}`, { kind: push.kind });
  }
  if (push.kind === 'cancel') await cancel(screen, push.serverCallId);
  else await ring(screen, push.event, arrivedAt, restore);
};

/** Before anything is drawn: the push may be what has started the app. */
export const registerCallPushes = (store: AppStore) =>
  setBackgroundHandler(({ data }) =>
    handleCallPush(data, () => restoreUnseen(store)).catch((error) =>
      warnBg('callPush.handler', error),
    ),
  );
