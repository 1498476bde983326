import type { Socket } from 'socket.io-client';

import { isEqual } from '@/lib/isEqual';

import { isRecord } from './readers';
import { twice } from './twice';

/** It went out and wasn't answered: the server may have carried it out. */
export class Unheard extends Error {}

/**
 * Whether sending it twice does no harm, so that it goes out again over the next connection. A function is asked each
 * time before it goes out, since by then the user may have changed their mind.
 */
export type Repeatable = boolean | (() => boolean);

interface Request {
  event: string;
  payload: unknown;
  isRepeatable: Repeatable;
  isSent: boolean;
  /** Missing where nobody waits for an answer. */
  settle?(error: Error | null, reply?: unknown): void;
}

/** Tests shorten it. */
export const trialPause = { firstMs: 1000, longestMs: 600_000 };

/** What servers take that don't say. */
const USUAL_LIMIT = 1_000_000;
/** The library's own part of a message. */
const FRAME = 100;

const limitOf = ({ io }: Socket) =>
  (io.engine as unknown as { _maxPayload?: number })._maxPayload || USUAL_LIMIT;

const kindOf = (payload: unknown) => (isRecord(payload) ? String(payload.type) : '');

/** What changes something keeps its place, or an older wish would come true after a newer one. */
const mayWait = (payload: unknown) => twice(kindOf(payload)) !== 'same';

/** How many more breaks a question bears whose kind was answered before: hardly any of those breaks the line. */
const CREDIT = 3;

/** What the app wants from the server and hasn't got yet, whichever connection carries it. */
export class RequestsUnderWay {
  /** In the order in which they go out. */
  private readonly requests = new Set<Request>();
  /** Only while it is open. */
  private socket: Socket | null = null;
  private openedAt = 0;
  /** What was on its way when the line broke, and how often in a row: less than nothing on credit. */
  private suspects: { payload: unknown; breaks: number }[] = [];
  /** Kinds of questions. */
  private readonly answered = new Set<string>();
  /** Runs while one of them waits. */
  private trial?: ReturnType<typeof setTimeout>;

  ask(event: string, payload: unknown, timeoutMs: number, isRepeatable: Repeatable) {
    return new Promise<unknown>((resolve, reject) => {
      const earlier = isRepeatable ? this.takeWaiting(payload) : undefined;
      const settle: Request['settle'] = (error, reply) => {
        clearTimeout(timer);
        this.requests.delete(request);
        if (error) reject(error);
        else {
          this.suspects = this.suspects.filter((one) => !isEqual(one.payload, payload));
          if (twice(kindOf(payload)) === 'asks') this.answered.add(kindOf(payload));
          resolve(reply);
        }
        earlier?.settle?.(error, reply);
        this.trySuspect();
      };
      const request = { event, payload, isRepeatable, isSent: false, settle };
      const timer = setTimeout(() => {
        const TimedOut = request.isSent ? Unheard : Error;
        settle(new TimedOut('operation has timed out'));
      }, timeoutMs);
      this.requests.add(request);
      this.send();
    });
  }

  tell(event: string, payload: unknown) {
    this.requests.add({ event, payload, isRepeatable: false, isSent: false });
    this.send();
  }

  /** The server would close the connection over anything larger. */
  canCarry(payload: unknown) {
    if (!this.socket) return true;
    const limit = limitOf(this.socket) - FRAME;
    const text = JSON.stringify(payload);
    // No character takes more than three bytes for each of its units.
    return 3 * text.length <= limit || new TextEncoder().encode(text).length <= limit;
  }

  connectionOpened(socket: Socket) {
    this.socket = socket;
    this.openedAt = performance.now();
    this.send();
  }

  /** `isBroken` unless the app itself has closed it. */
  connectionLost(isBroken: boolean) {
    this.socket = null;
    clearTimeout(this.trial);
    const onTheirWay = [...this.requests].filter(({ isSent }) => isSent);
    if (isBroken) this.suspect(onTheirWay.map(({ payload }) => payload).filter(mayWait));
    for (const request of onTheirWay) {
      if (request.isRepeatable) request.isSent = false;
      else request.settle?.(new Unheard('connection lost'));
    }
  }

  /** Nobody is there any more for whom the answers would be. */
  abandon(error: Error) {
    for (const { settle } of this.requests) settle?.(error);
    this.requests.clear();
    this.suspects = [];
  }

  /** Who asks the same again before it has gone out gets one answer for both. */
  private takeWaiting(payload: unknown) {
    for (const request of this.requests) {
      if (request.isSent || !request.isRepeatable || !isEqual(request.payload, payload)) continue;
      this.requests.delete(request);
      return request;
    }
  }

  private breaksOf(payload: unknown) {
    const suspect = this.suspects.find((one) => isEqual(one.payload, payload));
    return suspect?.breaks ?? (this.answered.has(kindOf(payload)) ? -CREDIT : 0);
  }

  private suspect(payloads: unknown[]) {
    const isHeldBack = ({ payload, breaks }: (typeof this.suspects)[number]) =>
      breaks > 1 && !payloads.some((one) => isEqual(one, payload));
    this.suspects = [
      ...payloads.map((payload) => ({ payload, breaks: this.breaksOf(payload) + 1 })),
      ...this.suspects.filter(isHeldBack),
    ];
  }

  private send() {
    for (const request of this.requests) {
      if (!this.socket) return;
      if (!request.isSent && this.breaksOf(request.payload) < 2) this.sendOne(request, this.socket);
    }
    this.trySuspect();
  }

  /**
   * What was on its way when the line broke twice in a row may be what breaks it. Such requests come last, each
   * alone, and after longer and longer pauses, so that the line holds for all others.
   */
  private trySuspect() {
    clearTimeout(this.trial);
    if (!this.socket || !this.suspects.length) return;
    const waiting = [...this.requests].filter(({ isSent }) => !isSent);
    if (!waiting.length || [...this.requests].some(({ isSent }) => isSent)) return;
    const breaks = waiting.map(({ payload }) => this.breaksOf(payload));
    const fewest = Math.min(...breaks);
    const { firstMs, longestMs } = trialPause;
    const pauseMs = fewest > 2 ? Math.min(firstMs * 2 ** (fewest - 3), longestMs) : 0;
    const remainingMs = this.openedAt + pauseMs - performance.now();
    if (remainingMs > 0) this.trial = setTimeout(() => this.trySuspect(), remainingMs);
    else this.sendOne(waiting[breaks.indexOf(fewest)], this.socket);
  }

  private sendOne(request: Request, socket: Socket) {
    const { event, payload, isRepeatable, settle } = request;
    if (isRepeatable instanceof Function && !isRepeatable()) {
      return settle?.(new Error('another has taken its place'));
    }
    if (!this.canCarry(payload)) {
      this.requests.delete(request);
      return settle?.(null, { status: false });
    }
    if (settle) socket.emit(event, payload, (reply: unknown) => settle(null, reply));
    else socket.emit(event, payload);
    // After a sleep, the library notices only here that the connection is dead.
    if (socket.sendBuffer.length) {
      socket.sendBuffer = [];
      this.socket = null;
      return;
    }
    request.isSent = true;
    if (!settle) this.requests.delete(request);
  }
}
