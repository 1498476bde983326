import { setTimeout as sleep } from 'node:timers/promises';

import { decodeEntities } from '@/messages/decodeEntities';

import type { Backend } from '../backend';
import { endCall } from './calls/calls';
import { noteRinging } from './calls/rings';
import { writingFaults } from './outgoing';
import { setOnline, settlePresence } from './presence';
import { readChat, sendMessage, tellTyping } from './talk';
import { answerTo } from '../content/answers';
import { programOf } from '../content/botPrograms';
import type { Call } from '../world/calls';
import type { Chat, Person, StoredMessage } from '../world/records';
import { refFor } from '../world/world';

const READ_AFTER_MS = 900;
const TYPING_REPEAT_MS = 3000;
const LEAVE_AFTER_MS = 30_000;
const BOT_ANSWERS_AFTER_MS = 500;
const PHONE_RINGS_AFTER_MS = 1200;
const DECLINES_AFTER_MS = 6000;
const GIVEN_UP_AFTER_MS = 20_000;

const isCallLine = ({ attachments }: StoredMessage) =>
  attachments?.some(({ type }) => type === 'call') ?? false;

/** The bots, and the people who answer by themselves while nobody is signed in as them. */
export class Companions {
  /** One answer at a time: a further message while they type changes what they reply to. */
  private readonly busy = new Map<Chat, AbortController>();
  private readonly timers = new Set<NodeJS.Timeout>();

  /** For messages of real people only, or two companions would talk for ever. */
  notice(backend: Backend, message: StoredMessage, text: string) {
    const { world, connections } = backend;
    const { chat, from } = message;
    if (chat.type === 'bot') return this.letBotAnswer(backend, message);
    if (chat.type !== 'user') return;
    const [other] = [...chat.members].filter((member) => member !== from);
    const person = world.people.get(other);
    if (!person?.answers || connections.of(person.id).length) return;

    this.busy.get(chat)?.abort();
    const work = new AbortController();
    this.busy.set(chat, work);
    // Without a text it is taken for a picture to admire, unless somebody speaks.
    const isSpoken = message.attachments?.some(({ type }) => type === 'audio');
    this.reply(backend, person, chat, isSpoken ? '…' : text, work.signal).catch((error: Error) => {
      if (!work.signal.aborted) backend.complain(`${person.name}: ${error.stack}`);
    });
  }

  /** They never take a call: in turns they decline it, or don't hear it. */
  noticeCall(backend: Backend, call: Call) {
    const [callee] = call.ringing;
    const { chat } = call;
    if (chat.type !== 'user' || !backend.world.people.get(callee)?.answers) return;
    // Whoever is signed in as them decides for themselves.
    const isTheirs = () => call.state === 'ringing' && !backend.connections.of(callee).length;
    const declines = chat.messages.filter(isCallLine).length % 2 === 0;
    this.later(PHONE_RINGS_AFTER_MS, () => isTheirs() && noteRinging(backend, call, callee));
    this.later(
      declines ? DECLINES_AFTER_MS : GIVEN_UP_AFTER_MS,
      () => isTheirs() && endCall(backend, call, declines ? 'declined' : 'missed'),
    );
  }

  close() {
    for (const work of this.busy.values()) work.abort();
    this.busy.clear();
    this.timers.forEach(clearTimeout);
  }

  private later(ms: number, act: () => void) {
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      act();
    }, ms);
    this.timers.add(timer);
  }

  /** A program answers every message. */
  private letBotAnswer(backend: Backend, { chat, from, order }: StoredMessage) {
    this.later(BOT_ANSWERS_AFTER_MS, () => {
      const bot = backend.world.bots.get(chat.id);
      if (!bot) return;
      readChat(backend, chat, bot.id);
      const said = chat.messages.filter((said) => said.from === from && said.order <= order);
      const { text, keyboard } = programOf(bot.id)(
        said.map(({ text }) => decodeEntities(text)),
        bot.name,
      );
      sendMessage(backend, chat, { from: bot.id, text, inlineKeyboard: keyboard });
    });
  }

  private async reply(
    backend: Backend,
    person: Person,
    chat: Chat,
    text: string,
    signal: AbortSignal,
  ) {
    const earlier = chat.messages.filter(({ from }) => from === person.id).length;
    const answer = answerTo(person.id, text, earlier);
    await sleep(READ_AFTER_MS, undefined, { signal });
    setOnline(backend, person, true);
    readChat(backend, chat, person.id);
    if (answer) {
      for (let left = answer.typingMs; left > 0; left -= TYPING_REPEAT_MS) {
        tellTyping(backend, chat, person.id);
        await sleep(Math.min(left, TYPING_REPEAT_MS), undefined, { signal });
      }
      const isBlocked = writingFaults(backend, person.id, refFor(chat, person.id)).length > 0;
      if (!isBlocked) sendMessage(backend, chat, { from: person.id, text: answer.text });
    }
    await sleep(LEAVE_AFTER_MS, undefined, { signal });
    settlePresence(backend, person);
  }
}
