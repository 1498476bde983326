/*
 * Starts an outgoing session on the phone for a call of the app, then ties the two ids together,
 * or ends the session at once if the call was over before the phone answered. When the phone
 * refuses because it still has another session, the report sleeps until a removal or its deadline
 * wakes it and then tries again. The call is looked up anew in the store after such waits, as it
 * may have changed or ended.
 */
import { selectChatFace } from '@/chats/chatFace';
import { loadTimeline } from '@/chats/timeline';
import { warnBg } from '@/lib/warnBg';
import { getUsers } from '@/people/requests';
import type { CallScreen } from '@/platform/calls/callScreen.types';
import type { AppStore } from '@/store/types';

import { ongoingCall } from '../callRecord';
import type { CallRecord } from '../types';
import type { Links } from './links';
import { outgoingCallDisplay, systemEndReasonFor } from './rules';

/** So long the phone may take to clear away the call before. */
const PATIENCE_MS = 4000;

/**
 * Matched against the error's text, in either spelling; other refusals are not tried again.
 */
const ALREADY_EXISTS = /sessionAlreadyExists|session already exists/i;

/** Tells the phone of the calls that are placed or joined in the app. */
export class OutgoingReports {
  /**
   * Holds session ids, added before the phone has confirmed: being in here means that the report
   * was sent.
   */
  private readonly connected = new Set<string>();
  /**
   * Lets a report notice a removal that happened while its own request was still pending.
   */
  private removals = 0;
  private waiting: (() => void)[] = [];

  constructor(
    private readonly store: AppStore,
    private readonly screen: CallScreen,
    private readonly links: Links,
    private readonly phones: ReadonlyMap<number, string>,
  ) {}

  isConnected = (id: string) => this.connected.has(id);

  reportConnected(id: string) {
    this.connected.add(id);
    this.screen.reportConnected(id).catch((error) => {
      warnBg('systemCall.outgoingConnected', error);
    });
  }

  /** The phone has cleared a call away: there is room for the next one. */
  removed() {
    this.removals += 1;
    // The list is swapped out first, so one removal wakes a waiter once and later ones wait for
    // the next.
    const waiting = this.waiting;
    this.waiting = [];
    waiting.forEach((wake) => wake());
  }

  /**
   * A retry inherits the deadline instead of getting new patience: refused at 0 and woken at 3000
   * ms, it has 1000 ms left.
   */
  async report(call: CallRecord, deadline = Date.now() + PATIENCE_MS): Promise<void> {
    const { callId, media } = call;
    const { removals } = this;
    this.loadNames(call);
    try {
      const options = { hasVideo: media === 'video' };
      const id = await this.screen.startOutgoing(this.displayOf(call), options);
      this.take(id, callId);
    } catch (error) {
      const isFull = ALREADY_EXISTS.test(error instanceof Error ? error.message : String(error));
      warnBg('systemCall.startOutgoing', error);
      if (!isFull || Date.now() >= deadline) return;
      // If the count has moved since the request began, room was made meanwhile and waiting could
      // miss the only wake-up.
      if (this.removals === removals) await this.nextRemoval(deadline - Date.now());
      const current = ongoingCall(this.store.getState(), callId);
      // A link made during the wait means that the call already has its session; a second one
      // would be a duplicate.
      if (current && !this.links.systemCallOf(callId)) await this.report(current, deadline);
    }
  }

  private take(id: string, callId: string) {
    const { current } = this.store.getState().calls;
    const call = ongoingCall(this.store.getState(), callId);
    if (!call) {
      const reason = systemEndReasonFor(current, callId, { outgoing: true });
      // Finished before it is reported, so that whatever the phone still says of this session is
      // ignored.
      this.links.finish(id);
      this.screen.reportEnded(id, reason).catch((error) => {
        warnBg('systemCall.reportCallEnded', error);
      });
      return;
    }
    this.links.linkOwn(id, callId);
    // A call that became active before the link existed could not be reported by its session id
    // then, so it is made up for here.
    if (call.phase === 'active') this.reportConnected(id);
  }

  /**
   * Resolves in both cases, by removal or by timeout; the caller finds out by trying again.
   */
  private nextRemoval(patienceMs: number) {
    return new Promise<void>((resolve) => {
      const timer = setTimeout(resolve, patienceMs);
      this.waiting.push(() => {
        clearTimeout(timer);
        resolve();
      });
    });
  }

  /** The phone is told what is known now; the names are there for the next call. */
  private loadNames({ chatId, chatType }: CallRecord) {
    const { users, chats } = this.store.getState();
    if (chatType === 'group' && !chats.rooms[chatId]) void this.store.dispatch(loadTimeline());
    if (chatType === 'user' && !users.entities.get(chatId)) {
      void this.store.dispatch(getUsers([chatId]));
    }
  }

  private displayOf({ chatId, chatType }: CallRecord) {
    const state = this.store.getState();
    const { title, avatar } = selectChatFace(state, { chatId, chatType });
    // Undefined covers a user who isn't loaded too; the number then comes from the shared map.
    const known = state.users.entities.get(chatId)?.phone;
    // An empty number is known to be none.
    const phone = known === undefined ? this.phones.get(chatId) : known;
    return outgoingCallDisplay({ chatId, chatType, title, avatar, phone });
  }
}
