/** Everything that goes out passes here, and leaves when and as the server's mood wants it. */
import type { PushMessage } from '@/platform/push/pushMessaging.types';

import { answerForm, refusalForm } from './answers';
import { ToldChats } from './chatList';
import { eventForm, pushForm } from './events';
import { isRecord, retell } from './fields';
import { Mood } from './mood';
import type { ServerEvent } from '../live/connections';

const OVERLAP = 2;

/** Their order among the others means nothing: they carry a number, or stand for themselves. */
const ON_ITS_OWN =
  /^(call(?!Active|Ended).+|online|typing|groupUsers|messageAttachmentHappened|channelCommentCount)$/;

export class Habits {
  readonly clockAheadMs: number;
  readonly toldChats = new ToldChats();
  private readonly mood: Mood;

  constructor(setting?: string) {
    const mood = (this.mood = new Mood(setting));
    const minutes = mood.oneOf([-1, 1]) * (2 + mood.random() * 8);
    this.clockAheadMs = mood.has('clock') ? minutes * 60_000 : 0;
  }

  get names() {
    return [...this.mood.habits];
  }

  has(...[habit]: Parameters<Mood['has']>) {
    return this.mood.has(habit);
  }

  /** What goes out for one event. */
  events(event: ServerEvent): ServerEvent[] {
    const { mood } = this;
    if (!mood.habits.size) return [event];
    const told = eventForm(mood, event);
    const copies = mood.has('twice') && mood.random() < 0.3 ? [told, told] : [told];
    const isNews = mood.has('newer') && mood.random() < 0.1;
    return isNews ? [{ type: 'weatherChanged', data: { id: 5 } }, ...copies] : copies;
  }

  pushes(push: PushMessage): PushMessage[] {
    const told = pushForm(this.mood, push);
    return this.has('twice') ? [told, told] : [told];
  }

  /** Things that keep their order have the same line. */
  lineOf({ type }: ServerEvent) {
    if (this.has('jumbled') && ON_ITS_OWN.test(type)) return type;
    return this.has('late') || this.has('slow') ? 'events' : '';
  }

  eventDelayMs({ type }: ServerEvent) {
    const isDelayed = this.has('late') || (this.has('jumbled') && ON_ITS_OWN.test(type));
    return isDelayed ? this.delayMs(0.1) : 0;
  }

  answerDelayMs(type = '') {
    // Whoever is called may be quicker than the answer to the caller.
    return this.has('slow') ? this.delayMs(type === 'callStart' ? 0.5 : 0.1) : 0;
  }

  /** What the client asks for, as this server understands it. */
  question<Fields>(fields: Fields): Fields {
    const from = this.has('overlapping') && isRecord(fields) && fields.offset;
    return from ? { ...fields, offset: Math.max(0, Number(from) - OVERLAP) } : fields;
  }

  /** Of what would be carried out the next time. */
  refusal(type: string) {
    if (!this.has('busy') || this.mood.random() > 0.1) return undefined;
    if (/^call(Hangup|Decline)$/.test(type)) return { error: 'UNAVAILABLE' };
    const isAskedAgain = /^get[A-Z]|^(sync|message)$/.test(type);
    return isAskedAgain ? { status: false, errors: ['OVERLOADED'], retryable: true } : undefined;
  }

  answer(type: string, reply: unknown): unknown {
    const { mood } = this;
    if (!mood.habits.size || reply === undefined) return reply;
    const isRefused = isRecord(reply) && (reply.status === false || reply.error);
    if (isRefused) return refusalForm(mood, type, reply);
    return retell(mood, type, answerForm(mood, type, reply));
  }

  /** Of a request over HTTP that was carried out. */
  overHttp(usualStatus: number, body?: object) {
    const status = this.has('otherCodes') ? this.mood.oneOf([200, 201, 202]) : usualStatus;
    return { status, told: body && (this.answer('http', body) as object) };
  }

  /** Mostly a moment. */
  private delayMs(chanceOfLong: number) {
    const { mood } = this;
    return mood.random() * (mood.random() < chanceOfLong ? 1500 : 40);
  }
}
