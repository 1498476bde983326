import { setMaxListeners } from 'node:events';
import type { IncomingMessage } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';

import type { CallFaults } from './calls/faults';
import type { Connections } from './connections';

/** Misbehaviour on demand, for tests and by hand. Types are those of requests and events. */
export class Faults {
  /** How long everything that leaves the server is under way. */
  latencyMs = 0;
  /** How much longer the answer to each request takes, so that a later one may overtake it. */
  answerDelayMs = (): number => 0;
  /** The captcha's page comes, but never shows its widget. */
  captchaIsBlank = false;

  /** Requests for a WebSocket get no answer at all, as on some networks. */
  swallowsWebSockets = false;

  /** Uploaded videos can't be played yet, and the files of video notes are not there. */
  holdsVideos = false;

  private photosToRefuse = 0;
  private uploadsToBreak = 0;
  private uploadDelayMs = 0;
  private uploadDelayChanged = new AbortController();

  private readonly swallowed = new Set<IncomingMessage>();
  private readonly replies = new Map<string, object[]>();
  private readonly held = new Map<string, (() => void)[]>();
  private readonly dropped = new Map<string, number>();
  private readonly doubled = new Set<string>();

  constructor(
    private readonly connections: Connections,
    private readonly publishVideos: () => void,
    readonly calls: CallFaults,
  ) {}

  /** Closes the transport under one person's connections, or under all. Clients come back. */
  cut(userId?: number) {
    for (const { socket, person } of this.connections.all) {
      if (userId === undefined || person?.id === userId) socket.conn.close();
    }
  }

  /** The next request of the type is answered with a refusal and does nothing. */
  refuseNext(type: string, errors: unknown[], more: object = {}) {
    this.answerNext(type, { status: false, errors, ...more });
  }

  answerNext(type: string, reply: object) {
    this.replies.set(type, [...(this.replies.get(type) ?? []), reply]);
  }

  /** Requests of the type are carried out, but their answers wait for `releaseAnswers`. */
  holdAnswers(type: string) {
    if (!this.held.has(type)) this.held.set(type, []);
  }

  releaseAnswers(type: string) {
    const answers = this.held.get(type) ?? [];
    this.held.delete(type);
    for (const answer of answers) answer();
  }

  /** The next requests of the type are carried out, but their answers get lost; all until `clear`. */
  dropAnswers(type: string, count = Infinity) {
    this.dropped.set(type, count);
  }

  /** Answers to requests, or events, of the type go out twice, until `clear`. */
  repeat(type: string) {
    this.doubled.add(type);
  }

  /** For requests for a WebSocket; false when one is left hanging. */
  letsThrough(request: IncomingMessage) {
    if (this.swallowsWebSockets) this.swallowed.add(request);
    return !this.swallowsWebSockets;
  }

  /** The next photo is answered with an error once it has come. */
  refuseNextPhoto() {
    this.photosToRefuse += 1;
  }

  takePhotoRefusal() {
    return this.photosToRefuse > 0 && this.photosToRefuse-- > 0;
  }

  /** The line under the next photo or signed upload breaks when half of it has come. */
  breakNextUpload() {
    this.uploadsToBreak += 1;
  }

  takeUploadBreak() {
    return this.uploadsToBreak > 0 && this.uploadsToBreak-- > 0;
  }

  holdVideos() {
    this.holdsVideos = true;
  }

  releaseVideos() {
    this.holdsVideos = false;
    this.publishVideos();
  }

  /** Every answer to an upload's steps takes that much longer; 0 also lets those go that wait. */
  delayUploads(ms: number) {
    this.uploadDelayMs = ms;
    this.uploadDelayChanged.abort();
    this.uploadDelayChanged = new AbortController();
  }

  async delayUpload() {
    const { signal } = this.uploadDelayChanged;
    setMaxListeners(Infinity, signal);
    await sleep(this.uploadDelayMs, undefined, { signal, ref: false }).catch(() => {});
  }

  clear() {
    this.calls.clear();
    this.photosToRefuse = 0;
    this.uploadsToBreak = 0;
    this.delayUploads(0);
    this.releaseVideos();
    this.latencyMs = 0;
    this.answerDelayMs = () => 0;
    this.captchaIsBlank = false;
    this.swallowsWebSockets = false;
    for (const { socket } of this.swallowed) socket.destroy();
    this.swallowed.clear();
    this.replies.clear();
    this.dropped.clear();
    this.doubled.clear();
    for (const type of [...this.held.keys()]) this.releaseAnswers(type);
  }

  takeReply(type: string) {
    return this.replies.get(type)?.shift();
  }

  isRepeated(type: string) {
    return this.doubled.has(type);
  }

  deliverAnswer(type: string, delayMs: number, answer: () => void) {
    const toDrop = this.dropped.get(type) ?? 0;
    this.dropped.set(type, Math.max(0, toDrop - 1));
    if (toDrop) return;
    const held = this.held.get(type);
    const delay = delayMs + this.answerDelayMs();
    if (held) held.push(answer);
    else if (delay) setTimeout(answer, delay);
    else answer();
  }
}
