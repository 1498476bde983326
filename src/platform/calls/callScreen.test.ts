/*
 * Plays the phone's call library to the call screen code: the fake only stores listeners, and the
 * tests fire them by name. What then reaches the app's listener shows which ends and which audio
 * routes are passed on. Loading has to come first, as it subscribes to the events of calls.
 */
import type * as phone from './callScreen';
import type { SystemCallEvent } from './callScreen.types';

type Listener = (event: object) => void;

const listeners = vi.hoisted(() => new Map<string, Listener>());
vi.mock('expo-callkit-telecom', () => {
  const names = [
    'CallSessionAdded',
    'CallAnswered',
    'CallEnded',
    'ReportedCallEnded',
    'CallSessionRemoved',
    'CallIntentReceived',
    'AudioRouteChanged',
  ];
  // Keeps one listener per name; a second subscription would replace the first.
  const subscribe = (name: string) => (listener: Listener) => void listeners.set(name, listener);
  const others = ['registerVoIPPush', 'reportIncomingCall', 'getActiveCallSession'].concat(
    ['startOutgoingCall', 'reportOutgoingCallConnected', 'reportCallEnded'],
    ['fulfillIncomingCallConnected', 'failIncomingCallConnected'],
  );
  return Object.fromEntries([
    ...names.map((name) => [`add${name}Listener`, subscribe(name)]),
    ...others.map((name) => [name, () => {}]),
  ]);
});

/** The phone's half: by its bare name a test gets the browser's. */
const load = async () => (await vi.importActual<typeof phone>('./callScreen.ts')).loadCallScreen();

/** What the phone tells, in its order. */
const tell = (...events: [name: string, event: object][]) => {
  for (const [name, event] of events) listeners.get(name)!(event);
};

test('what the user does is told, also when nobody listened yet; what the phone does is not taken for it', async () => {
  const screen = await load();
  const heard: string[] = [];
  const session = { id: 'a' };
  tell(['CallSessionAdded', { session }], ['CallAnswered', { id: 'a', requestId: 'r' }]);
  screen.listen((event: SystemCallEvent) => heard.push(event.type));
  // Both came before anyone listened, and were kept and replayed in order.
  expect(heard).toEqual(['added', 'answered']);

  const ended = { id: 'a', session };
  // An end is only noted at first; the removal tells it, just before "removed".
  tell(['CallEnded', ended], ['CallSessionRemoved', { id: 'a' }]);
  expect(heard.splice(0)).toEqual(['added', 'answered', 'ended', 'removed']);
  // The app has ended it.
  tell(['ReportedCallEnded', ended], ['CallSessionRemoved', { id: 'a' }]);
  // The phone has refused to take it.
  tell(['CallEnded', ended], ['ReportedCallEnded', ended], ['CallSessionRemoved', { id: 'a' }]);
  // With no end noted, or with one that the reported end has deleted, only the removal is told.
  expect(heard).toEqual(['removed', 'removed']);
});

test('the phone says where the sound is only for a call of its own', async () => {
  const routes: unknown[] = [];
  (await load()).onAudioRouteChanged((route) => routes.push(route));
  // Routes pass only between "added" and "removed", so the first and the last are dropped.
  tell(['AudioRouteChanged', { of: 'another call' }], ['CallSessionAdded', { session: {} }]);
  tell(['AudioRouteChanged', { of: 'this call' }], ['CallSessionRemoved', { id: 'a' }]);
  tell(['AudioRouteChanged', { of: 'none' }]);
  expect(routes).toEqual([{ of: 'this call' }]);
});
