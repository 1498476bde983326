import type {
  AudioRoute,
  CallScreen,
  IncomingCallEvent,
  SystemCall,
  SystemEndReason,
} from './callScreen.types';
import { keepEvents } from './keptEvents';

export const INCOMING_CHANNEL_PREFIX = 'incoming_calls';

/** Kept for the next load of the page, as the app looks for a call screen when it starts. */
const TURNED_ON = 'call-screen';

let shown: SystemCall | null = null;
let lastId = 0;
let requestId: string | null = null;
let ringsByItself = false;
let past: { serverCallId: string | null; reason: SystemEndReason | 'user' }[] = [];
let events = keepEvents();
const routeListeners = new Set<(route: AudioRoute) => void>();
const tokenListeners = new Set<() => void>();

const listenIn = <Listener>(listeners: Set<Listener>, listener: Listener) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

const add = (call: Omit<SystemCall, 'id'>) => {
  if (shown) throw new Error('A call session already exists');
  shown = { id: `system-${++lastId}`, ...call };
  events.tell({ type: 'added', session: shown });
  return shown.id;
};

const finish = (id: string, reason: SystemEndReason | 'user') => {
  if (shown?.id !== id) return;
  const session = shown;
  const { serverCallId = null } = (session.incomingCallEvent ?? {}) as Partial<IncomingCallEvent>;
  shown = null;
  past.push({ serverCallId, reason });
  if (reason === 'user') events.tell({ type: 'ended', id, session });
  events.tell({ type: 'removed', id });
};

const setStatus = (id: string | undefined, status: string) => {
  if (shown && shown.id === id) shown = { ...shown, status };
};

const callScreen: CallScreen = {
  registerForRings() {},
  async reportIncoming(event) {
    add({ origin: 'incoming', status: 'ringing', incomingCallEvent: event });
  },
  activeCall: async () => shown,
  startOutgoing: async () => add({ origin: 'outgoingApp', status: 'connecting' }),
  reportConnected: async (id) => setStatus(id, 'connected'),
  reportEnded: async (id, reason) => finish(id, reason),
  async fulfillAnswer(answered) {
    if (answered === requestId) setStatus(shown?.id, 'connected');
  },
  failAnswer: async (id) => finish(id, 'failed'),
  listen: (listener) => events.listen(listener),
  onAudioRouteChanged: (listener) => listenIn(routeListeners, listener),
  onVoipTokenUpdated: (listener) => listenIn(tokenListeners, listener),
};

export const isVoipRingReady = () => ringsByItself;

/** A browser has none, and the app rings by itself there, unless this one is turned on. */
export const loadCallScreen = async () => {
  if (!sessionStorage.getItem(TURNED_ON)) throw new Error('No call screen');
  return callScreen;
};

/** What the phone and its user do on the call screen: for tests, and as `phone.calls` in the page's console. */
export const callScreenUser = {
  /** Counts from the next load of the page. */
  turnOn: () => sessionStorage.setItem(TURNED_ON, 'yes'),
  turnOff: () => sessionStorage.removeItem(TURNED_ON),
  /** As a phone that gets its rings without the app. */
  ringByItself(does: boolean) {
    ringsByItself = does;
    tokenListeners.forEach((tell) => tell());
  },
  ring: callScreen.reportIncoming,
  shown: () => shown,
  /** How the calls before have ended. */
  past: () => past,
  answer() {
    if (shown?.status !== 'ringing') throw new Error('Nothing rings');
    setStatus(shown.id, 'connecting');
    requestId = `answer-${shown.id}`;
    events.tell({ type: 'answered', id: shown.id, requestId });
  },
  /** Refuses a ring, and hangs up a call. */
  end() {
    if (!shown) throw new Error('There is no call');
    finish(shown.id, 'user');
  },
  callBack: (handle: string, handleType = 'unknown', hasVideo = false) =>
    events.tell({ type: 'callIntent', handle, handleType, hasVideo }),
  switchSpeaker(on: boolean) {
    const portType = on ? 'builtInSpeaker' : 'builtInReceiver';
    routeListeners.forEach((tell) => tell({ currentRoute: { outputs: [{ portType }] } }));
  },
  /** Everything is as on a phone that has just been switched on. */
  restart() {
    shown = null;
    past = [];
    events = keepEvents();
  },
};

const { phone } = globalThis as { phone?: object };
Object.assign(globalThis, { phone: { ...phone, calls: callScreenUser } });
