/** Calls back whoever the user has picked in the phone's own list of calls. */
import { captureCallDiag } from '@/lib/clientLog';
import { warnBg } from '@/lib/warnBg';
import { getContacts } from '@/people/requests';
import type { AppStore } from '@/store/types';

import { startCall } from '../control/startCall';
import { selectCallOnScreen } from '../selectors';
import { parseOutgoingHandle, type RedialTarget } from './rules';

const PATIENCE_MS = 15_000;
const PAGE = 200;
const MOST_CONTACTS = 1000;

interface Intent {
  handle: unknown;
  handleType: string;
  hasVideo: boolean;
}

type Chat = Omit<RedialTarget & { kind: 'chat' }, 'kind'>;

/**
 * A handle is parsed first, then follow waits until the app is ready, and dial turns the target
 * into a chat and starts the call. Each way of giving up on a handle, a connection or a number
 * leaves a log entry.
 */
export class Redial {
  /** Numbers that none of the contacts has. */
  private readonly unknown = new Set<string>();

  constructor(
    private readonly store: AppStore,
    /** Numbers of earlier callers, by user. */
    private readonly phones: Map<number, string>,
  ) {}

  /** What is known of numbers is the last user's. */
  forget() {
    // The map was handed in by the constructor, so whoever else holds it sees it emptied, too.
    this.phones.clear();
    this.unknown.clear();
  }

  async follow({ handle, handleType, hasVideo }: Intent) {
    const target = parseOutgoingHandle(handle, handleType);
    if (!target) {
      // The log gets the length or the type of the handle, not its text.
      const handleShape = typeof handle === 'string' ? `${handle.length} chars` : typeof handle;
      const context = { handleType, handleShape };
      return captureCallDiag('warn', 'call.intentRedialUnknownHandle', context);
    }
    if (await this.isReady()) await this.dial(target, hasVideo);
    else captureCallDiag('warn', 'call.intentRedialNotReady', { timeoutMs: PATIENCE_MS });
  }

  private isReadyNow() {
    const { auth, connection } = this.store.getState();
    return auth.userId !== null && connection.status === 'connected';
  }

  /** The tap may have started the app. */
  private isReady() {
    if (this.isReadyNow()) return true;
    return new Promise<boolean>((resolve) => {
      // Whichever comes first, timer or store, removes the other. It uses `timer` and `stop`,
      // declared below, so it must not run before both are assigned.
      const settle = (isReady: boolean) => {
        clearTimeout(timer);
        stop();
        resolve(isReady);
      };
      const timer = setTimeout(() => settle(false), PATIENCE_MS);
      const stop = this.store.subscribe(() => {
        if (this.isReadyNow()) settle(true);
      });
    });
  }

  private async dial(target: RedialTarget, hasVideo: boolean) {
    const { dispatch, getState } = this.store;
    // A call on screen takes precedence, and the tap is dropped without a log entry.
    if (selectCallOnScreen(getState())) return;
    const chat = target.kind === 'chat' ? target : await this.ownerOf(target.phone);
    if (!chat) {
      const handleTail = target.kind === 'phone' && target.phone.slice(-4);
      return captureCallDiag('warn', 'call.intentRedialPhoneUnresolved', { handleTail });
    }
    // Looking up a number may have taken several requests, and a call may have come up meanwhile.
    if (selectCallOnScreen(getState())) return;
    const { chatId, chatType } = chat;
    const { error } = await dispatch(startCall(chatId, hasVideo ? 'video' : 'audio', chatType));
    if (error) warnBg('systemCall.intentRedial', error);
  }

  /**
   * Looks in what is known already and loads contacts only if nobody there has the number. With
   * several claimants it gives null rather than pick one, and dial then logs the number as
   * unresolved as well.
   */
  private async ownerOf(phone: string): Promise<Chat | null> {
    if (this.unknown.has(phone)) return null;
    let claimants = this.claimantsOf(phone);
    if (!claimants.length) {
      const hasSearched = await this.loadContacts();
      claimants = this.claimantsOf(phone);
      // Remembered only if the search brought some contacts. Otherwise one empty answer would
      // block the number until forget() is called.
      if (!claimants.length && hasSearched) this.unknown.add(phone);
    }
    if (claimants.length > 1) {
      const context = { claimants: claimants.length };
      captureCallDiag('warn', 'call.intentRedialPhoneAmbiguous', context);
    }
    return claimants.length === 1 ? { chatType: 'user', chatId: claimants[0] } : null;
  }

  private claimantsOf(phone: string) {
    const { entities } = this.store.getState().users;
    // A set, because a user found both in the store and among earlier callers must count once, or
    // the number would look ambiguous.
    const claimants = new Set<number>();
    for (const user of entities.values()) if (user.phone === phone) claimants.add(user.id);
    for (const [userId, callersPhone] of this.phones) {
      const known = entities.get(userId)?.phone;
      // An earlier caller's number counts if the store has no number for that user or the same
      // one; a different one there rules it out.
      if (callersPhone === phone && (known === undefined || known === phone)) {
        claimants.add(userId);
      }
    }
    return [...claimants];
  }

  /** Tells whether there were any. */
  private async loadContacts() {
    let hasSome = false;
    // Offsets 0, 200, 400, 600 and 800: at most five requests, one after the other, as a short
    // page ends the search early.
    for (let offset = 0; offset < MOST_CONTACTS; offset += PAGE) {
      const page = await this.store.dispatch(getContacts(PAGE, offset));
      hasSome ||= page.length > 0;
      if (page.length < PAGE) break;
    }
    return hasSome;
  }
}
