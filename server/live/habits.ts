/**
 * What the protocol leaves to a server, and other servers do differently. Everything that goes out passes
 * here. `HABITS=7` takes up about half of the habits, `HABITS=7:late,twice` just these; none are the default.
 */
import type { ServerEvent } from './connections';

type Fields = Record<string, unknown>;

const ALL = [
  /** Events come up to some seconds after the answer to what caused them. */
  'late',
  /** Answers come after the events that the request caused, and overtake one another. */
  'slow',
  'twice',
  /** Events about different things overtake one another. */
  'jumbled',
  /** What is empty is left out, null, or an empty value. */
  'empty',
  /** Fields, events, and kinds of things that nobody knows yet. */
  'newer',
  /** Older forms of answers and events, where there are two. */
  'older',
  'unsorted',
  'shortPages',
  /** People and chats are named without their records. */
  'unnamed',
  /** An answer that nobody reads says nothing. */
  'mute',
  'otherCodes',
  /** Now and then a question or a message is refused, and taken when it comes again. */
  'busy',
  /** Chats that somebody may not read are missing in the answer. */
  'gaps',
  /** What was deleted is still listed, as deleted. */
  'deleted',
  'bigIds',
  /** The clock differs from the phone's by some minutes. */
  'clock',
] as const;

type Habit = (typeof ALL)[number];

const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const isEmpty = (value: unknown) =>
  value == null || value === '' || (typeof value === 'object' && !Object.keys(value).length);

/** However many were asked for. */
const SHORT_PAGE = 30;

/** How the protocol lets each field say that there is nothing. */
const EMPTY_FORMS: Record<string, unknown[]> = {
  avatarLarge: [undefined, ''],
  handle: [undefined, null],
  attachments: [undefined, []],
  entities: [undefined, []],
  mentions: [undefined, []],
  inlineKeyboard: [undefined, null, []],
  reactions: [undefined, {}],
  reactionsOrder: [undefined, []],
  userReactions: [undefined, []],
  userReaction: [undefined, null],
  imageUrl: [undefined, null],
  updatedAt: [undefined, 0, '0'],
  deletedAt: [undefined, null],
  stickyPostId: [undefined, null],
  items: [undefined, {}],
  itemsRoom: [undefined, {}],
  itemsResource: [undefined, {}],
  itemsBot: [undefined, {}],
  refMessageIds: [undefined, []],
  channelsUnread: [undefined, {}],
};

/** Answers of which clients read nothing but that they came. */
const UNREAD_ANSWERS = new Set([
  'addExternalResourceById',
  'addPushReceiver',
  'blockUser',
  'completeOnboarding',
  'markStoryViewed',
  'messageDelete',
  'removePushReceiver',
  'unBlockUser',
  'updateChatMemberSettings',
  ...['addUserToRoom', 'deleteUserFromRoom', 'leaveRoom', 'deleteRoom', 'groupUsers'],
  ...['renameRoom', 'changeRoomAvatar', 'deleteRoomAvatar'],
]);

/** Clients act on these codes; any other is as good as the next. */
const KNOWN_CODES =
  /BLOCKED|PHONE|^INVITE|^SCHEDULE|^error_|^(NOT_FOUND|CHAT_NOT_FOUND|DISABLED|TAKEN|RESERVED|INVALID.*|BOT_SUFFIX|ENDED|BUSY|ALREADY_ACCEPTED|UNAVAILABLE)$/;

/** Their events carry a number, or stand for themselves. */
const ON_ITS_OWN =
  /^call|^(online|typing|groupUsers|messageAttachmentHappened|channelCommentCount)$/;

/** The chat list without the authors of last messages in groups. */
const onlyListed = (page: Fields) => {
  const items = page.items as { id: number; type: string }[];
  const listed = new Set(items.map(({ id, type }) => (type === 'user' ? String(id) : '')));
  const users = Object.entries(page.users as Fields).filter(([id]) => listed.has(id));
  return { ...page, users: Object.fromEntries(users) };
};

export class Habits {
  readonly clockAheadMs: number;
  private readonly taken: ReadonlySet<string>;
  private state: number;

  constructor(setting = '') {
    const [seed, names] = setting.split(':');
    this.state = Number(seed) || 0;
    for (let i = 0; i < 5; i++) this.random();
    const chosen = names ? names.split(',') : ALL.filter(() => setting && this.random() < 0.5);
    const unknown = chosen.filter((name) => !ALL.includes(name as Habit));
    if (unknown.length) throw new Error(`HABITS knows no ${unknown}; there are ${ALL.join(', ')}`);
    this.taken = new Set(chosen);
    this.clockAheadMs = this.has('clock')
      ? this.oneOf([-1, 1]) * (2 + this.random() * 8) * 60_000
      : 0;
  }

  get names() {
    return [...this.taken];
  }

  has(habit: Habit) {
    return this.taken.has(habit);
  }

  /** What goes out for one event. */
  events(event: ServerEvent): ServerEvent[] {
    if (!this.taken.size) return [event];
    const told = this.retell(event.type, { ...event, data: this.eventData(event) }) as ServerEvent;
    const copies = this.has('twice') && this.random() < 0.3 ? [told, told] : [told];
    const isNews = this.has('newer') && this.random() < 0.1;
    return isNews ? [{ type: 'weatherChanged', data: { id: 5 } }, ...copies] : copies;
  }

  /** Things that keep their order have the same line. */
  lineOf({ type }: ServerEvent) {
    if (this.has('jumbled') && ON_ITS_OWN.test(type)) return type;
    return this.has('late') || this.has('slow') ? 'events' : '';
  }

  eventDelayMs() {
    return this.has('late') ? this.delayMs(1500) : 0;
  }

  answerDelayMs() {
    return this.has('slow') ? this.delayMs(1000) : 0;
  }

  /** Of what would be carried out the next time. */
  refusal(type: string) {
    const isQuestion = /^get[A-Z]/.test(type) || type === 'sync';
    const isHit = this.has('busy') && (isQuestion || type === 'message') && this.random() < 0.1;
    return isHit ? { status: false, errors: ['OVERLOADED'], retryable: true } : undefined;
  }

  answer(type: string, reply: unknown): unknown {
    if (!this.taken.size || reply === undefined) return reply;
    const isRefused = isRecord(reply) && reply.status === false;
    if (isRefused) return this.has('otherCodes') ? this.refusalInOtherWords(reply) : reply;
    if (this.has('mute') && UNREAD_ANSWERS.has(type)) return this.oneOf([null, 'ok', {}]);
    // The copy that comes as an event tells the rest.
    const isNews = type === 'message' && isRecord(reply) && !reply.scheduled;
    if (this.has('mute') && isNews && this.random() < 0.3) return this.oneOf(['ok', {}]);
    return this.retell(type, this.answerForm(type, reply));
  }

  private eventData({ type, data }: ServerEvent): unknown {
    if (type === 'groupUsers' && this.has('older')) return this.oneOf([{ users: data }, { data }]);
    if (type === 'readmark' && this.has('unsorted')) return [...(data as number[])].reverse();
    if (!isRecord(data)) return data;
    if (type === 'message' && this.has('unnamed')) return { ...data, users: {} };
    if (type === 'groupsAndContacts' && this.has('unnamed')) return onlyListed(data);
    if (type === 'chatUpdated' && this.has('older')) {
      const { stickyMessageIds: ids } = data.data as { stickyMessageIds: number[] };
      if (ids.length < 2) return { ...data, data: { stickyMessageId: ids[0] ?? null } };
    }
    return data;
  }

  private answerForm(type: string, reply: unknown): unknown {
    if (Array.isArray(reply)) {
      const isFree = ['getUsers', 'getMutedChats', 'getPinnedChats', 'getDrafts', 'getChatHistory'];
      const list = this.has('unsorted') && isFree.includes(type) ? [...reply].reverse() : reply;
      if (type === 'sync') return this.syncForm(list as Fields[]);
      if (!this.has('older')) return list;
      if (type === 'getChatHistory') return { messages: list };
      if (type === 'getUsers') return Object.fromEntries(list.map((user) => [user.id, user]));
      return list;
    }
    if (!isRecord(reply)) return reply;
    if (type === 'messageEdit' && this.has('older')) return 'ok';
    if (type === 'getGroupsAndContacts' && this.has('unnamed')) return onlyListed(reply);
    if (type === 'getMessageReactors' && this.has('shortPages')) {
      const items = reply.items as unknown[];
      const isCut = items.length > SHORT_PAGE;
      if (isCut) return { ...reply, items: items.slice(0, SHORT_PAGE), hasMore: true };
    }
    return reply;
  }

  private syncForm(diffs: Fields[]) {
    const told = diffs.map((diff) => {
      const messages = diff.messages as unknown[] | undefined;
      if (!messages?.length) return this.has('empty') ? { ...diff, messages: undefined } : diff;
      const isCut = this.has('shortPages') && messages.length > SHORT_PAGE;
      const page = isCut ? messages.slice(0, SHORT_PAGE) : messages;
      const sorted = this.has('unsorted') ? [...page].reverse() : page;
      return { ...diff, messages: sorted, hasMore: diff.hasMore || isCut };
    });
    return this.has('unsorted') ? told.reverse() : told;
  }

  private refusalInOtherWords(reply: Fields) {
    const [code] = (reply.errors as unknown[] | undefined) ?? [];
    if (typeof code !== 'string' || KNOWN_CODES.test(code)) return reply;
    return this.oneOf([
      { status: false },
      { status: false, errors: ['E_1042'] },
      { status: false, errors: [{ key: 'E_1042' }], retryable: false },
    ]);
  }

  /** The same in other words, record by record. An edit tells by what it leaves out. */
  private retell(type: string, value: unknown, name = ''): unknown {
    if (Array.isArray(value)) return value.map((item) => this.retell(type, item, name));
    if (!isRecord(value)) return value;
    const isMap = Object.keys(value).every((key) => Number(key) > 0) || name === 'reactions';
    const told: Fields = {};
    for (const [key, held] of Object.entries(value)) told[key] = this.retell(type, held, key);
    if (isMap || type === 'messageWasEdited' || type === 'messageWasReacted') return told;

    if (this.has('empty')) this.emptyOtherwise(type, told);
    const isMessage = 'date' in told && 'order' in told && 'text' in told;
    if (this.has('older') && isMessage && told.updatedAt) told.updatedAt = String(told.updatedAt);
    if (this.has('newer') && 'id' in told) Object.assign(told, { revision: 3, badge: { id: 5 } });
    const isBare = isMessage && isEmpty(told.attachments);
    if (this.has('newer') && isBare && Number(told.id) % 3 === 0) {
      told.attachments = [{ type: 'poll', id: 5 }];
    }
    return told;
  }

  private emptyOtherwise(type: string, record: Fields) {
    for (const [name, forms] of Object.entries(EMPTY_FORMS)) {
      // A list is a page, and the chat list's page tells by it what is gone.
      if (!(name in record) || !isEmpty(record[name]) || Array.isArray(record.items)) continue;
      const form = forms[hash(`${type} ${name}`) % forms.length];
      if (form === undefined) delete record[name];
      else record[name] = form;
    }
    if ('chatsChannels' in record && hash(type) % 2) delete record.chatsChannels;
    if (record.avatar === null && hash(type) % 2) delete record.avatar;
  }

  /** Mostly short. */
  private delayMs(longest: number) {
    return this.random() < 0.1 ? this.random() * longest : this.random() * 40;
  }

  private random() {
    this.state = (this.state * 48271 + 11) % 2147483647;
    return this.state / 2147483647;
  }

  private oneOf<T>(list: readonly T[]): T {
    return list[Math.floor(this.random() * list.length)];
  }
}

const hash = (text: string) => {
  let sum = 7;
  for (let i = 0; i < text.length; i++) sum = (sum * 31 + text.charCodeAt(i)) % 1000003;
  return sum;
};
