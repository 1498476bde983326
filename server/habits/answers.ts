/*
 * Retells the server's answers in the forms that a `Mood` calls for, so that clients meet the same
 * facts in different shapes. `answerForm` picks a form by the type of the request, and
 * `refusalForm` varies the error codes of a refusal. Replies that no habit concerns pass through
 * as they are.
 */
import { chatListForm } from './chatList';
import { isRecord, singlePinned, type Fields } from './fields';
import type { Mood } from './mood';

/** However many were asked for. */
const SHORT_PAGE = 30;

/** Answers of which clients read nothing but that they came. */
const UNREAD = new Set([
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

/** Codes of these are listed, and clients have words for each. */
const WITH_KNOWN_CODES =
  /bot|call|handle|import|invite|scheduled|username|^(message|delete(Chat|Account)|resolveShareLink|publishStory|set(Profile|RoomRole))$/i;

const byId = (records: Fields[]) => Object.fromEntries(records.map((one) => [one.id, one]));

/**
 * Gives undefined when nothing was cut, so callers can tell whether to set `hasMore`: 31 items
 * become 30, while 30 stay as they are.
 */
const cut = (mood: Mood, list: unknown[]) =>
  mood.has('shortPages') && list.length > SHORT_PAGE ? list.slice(0, SHORT_PAGE) : undefined;

/**
 * Reverses a copy, so the reply's own list keeps its order.
 */
const shuffled = <T>(mood: Mood, list: T[]) => (mood.has('unsorted') ? [...list].reverse() : list);

/** How one chat stands since the cursor. */
const diffForm = (mood: Mood, diff: Fields) => {
  const messages = diff.messages as unknown[] | undefined;
  if (!messages?.length) return mood.has('empty') ? { ...diff, messages: undefined } : diff;
  // Cut before the order is changed: of 40 messages the first 30 stay, also when they are then
  // listed backwards. Cutting a reversed list would keep the last 30, and a client going on from
  // the highest order would miss the first ten.
  const page = cut(mood, messages);
  return {
    ...diff,
    messages: shuffled(mood, page ?? messages),
    hasMore: diff.hasMore || !!page,
  };
};

/**
 * `never` lets every entry declare the reply type that it expects; `answerForm` casts to match.
 */
const FORMS: Record<string, (mood: Mood, reply: never) => unknown> = {
  sync: (mood, reply: Fields[]) =>
    shuffled(
      mood,
      reply.map((diff) => diffForm(mood, diff)),
    ),
  getMutedChats: shuffled,
  getPinnedChats: shuffled,
  getDrafts: shuffled,
  getUsers: (mood, reply: Fields[]) => (mood.has('older') ? byId(reply) : shuffled(mood, reply)),
  getChatHistory: (mood, reply: Fields[]) => {
    const messages = shuffled(mood, reply);
    return mood.has('older') ? { messages } : messages;
  },
  getChat: (mood, reply: Fields) =>
    mood.has('older') ? { ...reply, data: singlePinned(reply.data as Fields) } : reply,
  getGroupsAndContacts: chatListForm,
  getMessageReactors: (mood, reply: Fields) => {
    const items = cut(mood, reply.items as unknown[]);
    return items ? { ...reply, items, hasMore: true } : reply;
  },
  // The copy that comes as an event tells the rest.
  message: (mood, reply: Fields) =>
    mood.has('mute') && !reply.scheduled && mood.random() < 0.3 ? mood.oneOf(['ok', {}]) : reply,
  messageEdit: (mood, reply) => (mood.has('older') ? 'ok' : reply),
};

export const answerForm = (mood: Mood, type: string, reply: unknown) => {
  if (mood.has('mute') && UNREAD.has(type)) return mood.oneOf([null, 'ok', {}]);
  // Where an answer holds a token, the older form is the bare token instead of the record.
  if (mood.has('older') && isRecord(reply) && reply.jwt) return reply.jwt;
  // Own keys only, so a type named like an inherited method, such as `toString`, finds no form.
  return Object.hasOwn(FORMS, type) ? FORMS[type](mood, reply as never) : reply;
};

export const refusalForm = (mood: Mood, type: string, reply: Fields): Fields => {
  const [code] = (reply.errors as unknown[] | undefined) ?? [];
  // Refusals without a code in words have nothing to vary.
  if (typeof code !== 'string') return reply;
  // The gate for phones that aren't confirmed.
  if (/PHONE/.test(code)) return mood.has('older') ? { ...reply, errors: [{ key: code }] } : reply;
  // Tested after the phone gate, whose code must stay readable in either form.
  if (!mood.has('otherCodes') || WITH_KNOWN_CODES.test(type)) return reply;
  return mood.oneOf([
    { status: false },
    { status: false, errors: ['E_1042'] },
    { status: false, errors: [{ key: 'E_1042' }], retryable: false },
  ]);
};
