/*
 * Carries events from the phone's call screen into the store and changes of the store's current
 * call back to the phone. A ring is held until it is known whether it is meant for the signed-in
 * user, then it is linked to a call, and an answer or refusal given meanwhile is applied. The
 * links between session ids and call ids are shared with the outgoing reports. Dispatching runs
 * the store's subscriber at once, in the middle of a method, so links and maps are updated before
 * the dispatches that depend on them.
 */
import { captureCallDiag } from '@/lib/clientLog';
import { Messenger } from '@/lib/messenger';
import { pause } from '@/lib/pause';
import { warnBg } from '@/lib/warnBg';
import type {
  CallScreen,
  SystemCall,
  SystemCallEvent,
  SystemEndReason,
} from '@/platform/calls/callScreen.types';
import { isMicrophoneAllowed } from '@/platform/sound/microphone';
import { isLoginPhase } from '@/session/slice';
import type { AppStore } from '@/store/types';

import { Links } from './links';
import { OutgoingReports } from './OutgoingReports';
import { showsRings } from './pushes/ringEnvironment';
import {
  outgoingReportVerdict,
  parseSystemIncomingCall,
  REPORTING_SESSION_BIRTH_MS,
  ringAddresseeVerdict,
  systemEndMayHangUp,
  systemEndReasonFor,
  type SystemRing,
} from './rules';
import { ensureCallMedia } from '../callMedia';
import { acceptCall } from '../control/acceptCall';
import { cancelCallTimers } from '../control/callTimer';
import { declineCall, hangupCall } from '../control/leaving';
import { ingestIncomingRing } from '../control/rings';
import { answerUnderWay } from '../control/unconfirmed';
import { callsActions } from '../slice';
import type { CallRecord } from '../types';

const ANSWER_PATIENCE_MS = 20_000;
const ANSWER_RETRY_MS = 1000;

/**
 * The phone waits for this request to be fulfilled or failed; the deadline is a point in time, not
 * a duration.
 */
interface Answer {
  requestId: string;
  deadline: number;
}

/** What the user does with a ring before it is known whom it is for holds once that is known. */
interface UndecidedRing {
  ring: SystemRing;
  answer?: Answer;
  isRefused?: boolean;
}

/** The call that is over, though it may still be shown. */
const endedBetween = (prev: CallRecord | null, next: CallRecord | null) => {
  // From active to ended, or to another call, gives the id. From ended to a changed ended record
  // gives null, so the end isn't told twice.
  if (!prev || (next?.callId === prev.callId && next.phase !== 'ended')) return null;
  return next?.callId === prev.callId && prev.phase === 'ended' ? null : prev.callId;
};

/** An answer may open the app, which replaces its connection: the new one is there in a moment. */
const untilNextTry = async () => {
  // The executor runs at once, so the real unsubscriber is in place before the race begins.
  let stopListening = () => {};
  const connected = new Promise<void>((resolve) => {
    stopListening = Messenger.on('connect', () => resolve());
  });
  await Promise.race([connected, pause(ANSWER_RETRY_MS)]);
  // Needed whichever wins, or each retry would leave a listener behind.
  stopListening();
};

/** Keeps the calls on the phone's call screen and the app's own call in step, in both directions. */
export class ScreenSync {
  private readonly links = new Links();
  private readonly undecided = new Map<string, UndecidedRing>();
  /** Answered on the phone's call screen. */
  private readonly answered = new Set<string>();
  private readonly outgoing: OutgoingReports;
  /**
   * The call as last seen by `follow`, which compares the store with it to find out what changed.
   */
  private current: CallRecord | null = null;

  constructor(
    private readonly store: AppStore,
    private readonly screen: CallScreen,
    /** Numbers of callers, by user. */
    private readonly phones: Map<number, string>,
    private readonly onCallIntent: (intent: SystemCallEvent & { type: 'callIntent' }) => void,
  ) {
    this.outgoing = new OutgoingReports(store, screen, this.links, phones);
  }

  async start() {
    this.current = this.store.getState().calls.current;
    this.store.subscribe(() => this.follow());
    // Listening starts before the active call is asked for, so that nothing falls in between; a
    // ring that arrives both ways is taken in once.
    this.screen.listen((event) => this.hear(event));
    try {
      const active = await this.screen.activeCall();
      if (!active) return;
      if (active.origin === 'incoming') this.takeIn(active);
      else if (!this.current && !this.links.callOf(active.id)) {
        // With neither a call in the app nor a link, nothing else here would end this session.
        warnBg('systemCall.activeSession: leftover outgoing session', active.id);
        this.dismiss(active.id, 'remoteEnded');
      }
    } catch (error) {
      warnBg('systemCall.activeSession', error);
    }
  }

  /** Whoever called has given up: nobody needs to be told. */
  cancelRing(callId: string) {
    const id = this.links.systemCallOf(callId);
    if (this.current?.callId !== callId || this.current.phase !== 'incoming') return;
    // An answer already on its way outweighs the cancellation.
    if (answerUnderWay(callId)) return;
    // Its end there is reported by whoever has heard of it.
    if (id) this.links.finish(id);
    cancelCallTimers(callId);
    // The link is gone by now, so `follow`, which this sets off, has no session to end on the
    // phone.
    this.store.dispatch(callsActions.left({ callId }));
  }

  private hear(event: SystemCallEvent) {
    switch (event.type) {
      case 'added':
        return this.takeIn(event.session);
      case 'answered': {
        const { id, requestId } = event;
        // Counted from the answer itself, so time spent undecided uses up the same 20 seconds.
        return this.answer(id, { requestId, deadline: Date.now() + ANSWER_PATIENCE_MS });
      }
      case 'ended':
        return this.end(event.id, event.session);
      case 'removed':
        return this.forget(event.id);
      case 'callIntent':
        return this.onCallIntent(event);
    }
  }

  private dismiss(id: string, reason: SystemEndReason) {
    // Must come first: the phone's own word of this end would otherwise be taken for the user's
    // hang-up or refusal.
    this.links.finish(id);
    this.screen.reportEnded(id, reason).catch((error) => {
      warnBg('systemCall.reportCallEnded', error);
    });
  }

  private takeIn({ id, origin, incomingCallEvent }: SystemCall) {
    const isKnown = this.links.isFinished(id) || this.links.callOf(id) || this.undecided.has(id);
    if (origin !== 'incoming' || !incomingCallEvent || isKnown) return;
    const ring = parseSystemIncomingCall(incomingCallEvent);
    if (!ring) {
      warnBg('systemCall.hydrate: unparsable incomingCallEvent', id);
      return this.dismiss(id, 'failed');
    }
    // Stored before it is judged, because `judge` reads it from the map. If the verdict is still
    // open it stays there, and later changes of the store have it judged again.
    this.undecided.set(id, { ring });
    this.judge(id);
  }

  private judge(id: string) {
    const { ring, answer, isRefused } = this.undecided.get(id)!;
    const { userId, phase } = this.store.getState().auth;
    const verdict = ringAddresseeVerdict(ring, userId, isLoginPhase(phase));
    if (verdict === 'undecided') return;
    // Removed before the dispatches below, since they run `follow`, which would judge the same
    // ring again from within.
    this.undecided.delete(id);
    if (verdict === 'notMine') {
      warnBg('systemCall.hydrate: ring not addressed to the signed-in user', id);
      return this.dismiss(id, 'answeredElsewhere');
    }

    const { callId, from, fromPhone } = ring;
    if (fromPhone) this.phones.set(from.userId, fromPhone);
    // The refusal goes out without a ring or a link in the app. It also wins over an answer that
    // was held.
    if (isRefused) return void this.store.dispatch(declineCall(callId));
    if (!this.store.dispatch(ingestIncomingRing(ring))) return this.dismiss(id, 'unanswered');
    // Linked only once the ring has been accepted, so that a rejected one leaves no link behind.
    this.links.link(id, callId);
    this.store.dispatch(callsActions.systemRingReported({ callId }));
    void this.ringHereIfHidden(callId);
    // Replayed with its original deadline, now that the link lets `accept` find the call.
    if (answer) this.answer(id, answer);
  }

  /** Only afterwards, or both would ring for a moment on most phones. */
  private async ringHereIfHidden(callId: string) {
    if (!(await showsRings())) this.store.dispatch(callsActions.systemRingLost({ callId }));
  }

  private answer(id: string, answer: Answer) {
    const undecided = this.undecided.get(id);
    if (undecided) undecided.answer = answer;
    else void this.accept(id, answer);
  }

  private async accept(id: string, { requestId, deadline }: Answer) {
    const callId = this.links.callOf(id);
    if (!callId) {
      warnBg('systemCall.answered: unknown session', id);
      return this.fail(id, requestId);
    }
    // Has to be noted before accepting: once the call turns active, `follow` would otherwise
    // dismiss this session as answered elsewhere.
    this.answered.add(id);
    this.store.dispatch(callsActions.answeredOutside({ callId }));
    if (await this.acceptUntil(callId, deadline)) {
      // Not awaited, so that a slow start of the sound doesn't hold up the reply to the phone.
      this.startSound(callId).catch((error) => warnBg('systemCall.startSound', error));
      await this.screen.fulfillAnswer(requestId).catch((error) => {
        warnBg('systemCall.fulfill', error);
      });
      return;
    }
    // Finishing first keeps the failed answer's end from being read as a refusal. It also drops
    // the link, so `forget` can't announce the lost ring later and it is dispatched below.
    this.links.finish(id);
    await this.fail(id, requestId);
    this.store.dispatch(callsActions.systemRingLost({ callId }));
  }

  /** The call's own view does it as well, but may come late: a locked phone shows it once it is unlocked. */
  private async startSound(callId: string) {
    // Only an app in front may ask for the microphone.
    if (await isMicrophoneAllowed()) ensureCallMedia(this.store, callId);
  }

  private async fail(id: string, requestId: string) {
    // Errors are swallowed so that the caller goes on to its next step either way.
    await this.screen.failAnswer(id, requestId).catch(() => undefined);
  }

  /** The app may have been started by the answer, and have no connection yet. */
  private async acceptUntil(callId: string, deadline: number) {
    for (;;) {
      const { current } = this;
      // Checked anew in each round, since the call may have changed during the wait. One that has
      // become active meanwhile counts as accepted; one that is gone or replaced does not.
      if (current?.callId !== callId || current.phase !== 'incoming') {
        return current?.callId === callId && current.phase === 'active';
      }
      const { error } = await this.store.dispatch(acceptCall(callId));
      if (!error) return true;
      const mayHelp = error === 'TRANSPORT' || error === 'UNAVAILABLE';
      // The deadline is looked at after a try, not before. A try that fails at 19.5 s is followed
      // by another about a second later, and that is the last.
      if (!mayHelp || Date.now() >= deadline) return false;
      await untilNextTry();
    }
  }

  /** Of a ring it is a refusal, of a call a hang-up. */
  private end(id: string, session?: SystemCall) {
    const undecided = this.undecided.get(id);
    // Nothing is sent yet: `judge` passes the refusal on once the ring proves to be this user's.
    if (undecided) undecided.isRefused = true;
    if (undecided || this.links.isFinished(id)) return;
    // These are read before `finish`, which drops the link and the time of reporting: afterwards
    // `isOwn` would be false and `ageOf` 0.
    const linked = this.links.callOf(id);
    const ours = this.links.isOwn(id);
    const survivedBirth = this.links.ageOf(id) >= REPORTING_SESSION_BIRTH_MS;
    const connectedReported = this.outgoing.isConnected(id);
    this.links.finish(id);
    // Here the app's call goes on untouched, and the lost session is merely logged.
    if (!systemEndMayHangUp({ ours, survivedBirth })) {
      const context = { sessionId: id, callId: linked ?? null, connectedReported };
      return captureCallDiag('warn', 'call.outgoingReportLost', context);
    }

    // Without a link the id is taken from the ring that came with the session.
    const callId = linked ?? parseSystemIncomingCall(session?.incomingCallEvent)?.callId;
    const { current } = this;
    if (!callId || current?.callId !== callId) return;
    // A ring can be declined through either id, but a running call is hung up only if the session
    // was linked to it.
    if (current.phase === 'incoming') void this.store.dispatch(declineCall(callId));
    else if (current.phase !== 'ended' && linked) void this.store.dispatch(hangupCall(callId));
  }

  private forget(id: string) {
    // A refused ring stays although the phone has removed it, because its refusal has yet to be
    // sent.
    if (!this.undecided.get(id)?.isRefused) this.undecided.delete(id);
    const callId = this.links.callOf(id);
    this.links.forget(id);
    // Called for incoming sessions too, as their removal also makes room for an outgoing one.
    this.outgoing.removed();
    // It goes on ringing in the app.
    if (callId) this.store.dispatch(callsActions.systemRingLost({ callId }));
  }

  private follow() {
    // Judging may delete entries during this walk, even through a nested `follow`; a Map's
    // iterator passes over those.
    for (const id of this.undecided.keys()) this.judge(id);
    // Read after the loop, since its dispatches may have moved `current` on already.
    const prev = this.current;
    const next = this.store.getState().calls.current;
    // Compared by identity, so changes elsewhere in the store stop here.
    if (next === prev) return;
    // Whatever follows from here may change it again.
    this.current = next;

    const endedId = endedBetween(prev, next);
    const ended = endedId && this.links.systemCallOf(endedId);
    if (ended) {
      // Asked before `dismiss`, which forgets that the session was the app's own. The old session
      // is also ended before a new call is reported below, as the phone may have no room for both.
      const outgoing = this.links.isOwn(ended);
      this.dismiss(ended, systemEndReasonFor(next, endedId, { outgoing }));
    }
    const linked = next && this.links.systemCallOf(next.callId);
    const report = outgoingReportVerdict({ prev, next, mapped: !!linked });
    if (next && report === 'start') void this.outgoing.report(next);
    if (linked && report === 'connected') this.outgoing.reportConnected(linked);
    const isAnsweredHere = next?.phase === 'active' && prev?.phase === 'incoming' && !endedId;
    // Answered in the app rather than on the phone's screen, which would otherwise go on ringing.
    if (linked && isAnsweredHere && !this.answered.has(linked)) {
      this.dismiss(linked, 'answeredElsewhere');
    }
  }
}
