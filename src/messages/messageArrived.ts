/*
 * Spreads a message that the server announces over the store: its users and the message are saved,
 * the chat moves up the list with a new preview, and the unread count and banner follow if it is
 * someone else's. `messageArrived` runs these steps and sends channels down a shorter path; other
 * chats also get names looked up, typing subscribed to and the sender's typing sign cleared.
 * Whether the message was held and the chat near the top is judged from the state before saving
 * and listing, because those steps change both.
 */
import { selectCallOnScreen } from '@/calls/selectors';
import { selectIsOnlooker } from '@/channels/selectors';
import { selectChatFace } from '@/chats/chatFace';
import { chatsActions } from '@/chats/slice';
import { typingActions } from '@/chats/typing/slice';
import { subscribeTypingForChats, TYPING_SUBSCRIBE_LIMIT } from '@/chats/typing/subscriptions';
import { unreadActions } from '@/chats/unread/slice';
import { isSilentCallLine, shouldShowInAppBanner } from '@/notifications/banner/rules';
import { inAppNotifyActions } from '@/notifications/banner/slice';
import { bufferUserHydration } from '@/people/batching';
import { usersActions } from '@/people/slice';
import { chatKey, type ChatRef } from '@/store/chatKey';
import type { AppStore, RootState } from '@/store/types';

import { forwardAuthorIds } from './forwards';
import { notifyMessageText, previewOf } from './previewFacts';
import { messagesActions } from './slice';
import type { Message } from './types';

type Event = ChatRef & { message: Message; users: unknown };

interface Arrival extends Event {
  /** It is here already: its event came before, or an answer was faster. */
  isKnown: boolean;
}

/** An older post comes late, after a reconnect, and is no news any more. */
const NEWS_SECONDS = 3600;

/** Channels and bots speak for themselves, other chats through people. */
const senderOf = (state: RootState, { chatId, chatType, message }: Arrival) => {
  // The `!` holds because `messageArrived` returns on a missing `from` before it announces a
  // message in these chats.
  const fromId = chatType === 'user' || chatType === 'group' ? message.from! : undefined;
  const sender: ChatRef = fromId ? { chatId: fromId, chatType: 'user' } : { chatId, chatType };
  const { title, avatar } = selectChatFace(state, sender);
  return { fromName: title ?? null, avatarUrl: avatar ?? null, fromId };
};

const showBanner = (
  arrival: Arrival,
  circumstances: { muted: boolean; silentCallLine?: boolean },
  { dispatch, getState }: AppStore,
) => {
  const { chatId, chatType, message } = arrival;
  // Read after `keep`, so a sender whose name came with this very event can be shown by it.
  const state = getState();
  const isFocused = state.chats.focused?.key === chatKey(chatId, chatType);
  const inCall = selectCallOnScreen(state);
  if (!shouldShowInAppBanner({ ...circumstances, isFocused, inCall })) return;
  const text = notifyMessageText(message);
  const sender = senderOf(state, arrival);
  dispatch(inAppNotifyActions.show({ id: message.id, chatId, chatType, ...sender, text }));
};

const announcePost = (arrival: Arrival, store: AppStore) => {
  const { chatId, chatType, message } = arrival;
  const key = chatKey(chatId, chatType);
  const muted = !!store.getState().chatMember.muted[key];
  const raisesBadge = !muted && message.date >= Math.floor(Date.now() / 1000) - NEWS_SECONDS;
  // Sent for a known post too: the slice tells repeats by `postId`, whereas the banner goes by
  // `isKnown`.
  store.dispatch(unreadActions.bumpChannel({ chatKey: key, postId: message.id, raisesBadge }));
  if (!arrival.isKnown) showBanner(arrival, { muted }, store);
};

const announceMessage = (arrival: Arrival, store: AppStore) => {
  const { chatId, chatType, message, isKnown } = arrival;
  const key = chatKey(chatId, chatType);
  const muted = !!store.getState().chatMember.muted[key];
  // A completed call is such a line and is not counted; a missed one is counted and announced.
  const silentCallLine = isSilentCallLine(message.attachments);
  if (!silentCallLine) {
    store.dispatch(unreadActions.addMessage({ chatKey: key, messageId: message.id, muted }));
  }
  // Comments are read where they were written.
  if (chatType !== 'external-resource' && !isKnown)
    showBanner(arrival, { muted, silentCallLine }, store);
};

/** Puts the message into its chat, an own one in place of the pending copy. */
const keep = ({ chatId, chatType, message, users }: Event, { dispatch }: AppStore) => {
  dispatch(usersActions.upsertMany(users));
  dispatch(messagesActions.received({ chatKey: chatKey(chatId, chatType), message }));
};

/** Puts the chat on top. */
const list = ({ chatId, chatType, message }: Event, { dispatch }: AppStore) => {
  const preview = previewOf(message);
  // The order is the message's own date, not the time of arrival, so a late, older message does
  // not push out a newer one.
  dispatch(chatsActions.bump({ chatId, chatType, order: message.date, preview }));
};

/** The busiest event of all: nothing here may look through every chat. */
export const messageArrived = (event: Event, store: AppStore) => {
  const { chatId, chatType, message } = event;
  const { from, attachments } = message;
  const key = chatKey(chatId, chatType);
  // Must be read before `keep`: afterwards the message would be found as known, and no banner
  // would show.
  const { auth, chats, messages } = store.getState();
  const isOwn = from != null && from === auth.userId;
  const arrival = { ...event, isKnown: !!messages.byChat.get(key)?.entities.has(message.id) };
  keep(event, store);
  if (chatType === 'channel') {
    // For an onlooker the post is only added to the open feed, with no row, count or banner.
    if (selectIsOnlooker(chatId)(store.getState())) return;
    list(event, store);
    if (!isOwn) announcePost(arrival, store);
    return;
  }

  list(event, store);
  // Stands before the returns below, since own messages can quote people without a name as well.
  for (const author of forwardAuthorIds(attachments)) void bufferUserHydration(store, author);
  // Asks the list as it was before this chat moved up; the new one would hide that it had been out
  // of range.
  const isSubscribed = chats.items.isAmongFirst(TYPING_SUBSCRIBE_LIMIT, key);
  if (!isSubscribed) subscribeTypingForChats([{ id: chatId, type: chatType }]);
  if (from == null) return;
  // Whoever has sent it types no more.
  store.dispatch(typingActions.clearTyping({ chatKey: key, userId: from }));
  if (isOwn) return;
  // People and bots are numbered apart, so the `from` of a bot chat is not looked up as a person.
  if (chatType === 'user' || chatType === 'group') void bufferUserHydration(store, from);
  announceMessage(arrival, store);
};
