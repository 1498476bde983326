import { selectCallOnScreen } from '@/calls/selectors';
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

type Arrival = ChatRef & { message: Message; users: unknown };

/** An older post comes late, after a reconnect, and is no news any more. */
const NEWS_SECONDS = 3600;

/** Channels and bots speak for themselves, other chats through people. */
const senderOf = (state: RootState, { chatId, chatType, message }: Arrival) => {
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
  const state = getState();
  const isFocused = state.chats.focused?.key === chatKey(chatId, chatType);
  const inCall = selectCallOnScreen(state);
  if (!shouldShowInAppBanner({ ...circumstances, isFocused, inCall })) return;
  const text = notifyMessageText(message);
  const sender = senderOf(state, arrival);
  dispatch(inAppNotifyActions.show({ id: message.id, chatId, chatType, ...sender, text }));
};

const announcePost = (arrival: Arrival, store: AppStore) => {
  const key = chatKey(arrival.chatId, arrival.chatType);
  const muted = !!store.getState().chatMember.muted[key];
  const isNews = arrival.message.date >= Math.floor(Date.now() / 1000) - NEWS_SECONDS;
  store.dispatch(unreadActions.bumpChannel({ chatKey: key, raisesBadge: !muted && isNews }));
  showBanner(arrival, { muted }, store);
};

const announceMessage = (arrival: Arrival, store: AppStore) => {
  const { chatId, chatType, message } = arrival;
  const key = chatKey(chatId, chatType);
  const muted = !!store.getState().chatMember.muted[key];
  const silentCallLine = isSilentCallLine(message.attachments);
  if (!silentCallLine) {
    store.dispatch(unreadActions.addMessage({ chatKey: key, messageId: message.id, muted }));
  }
  // Comments are read where they were written.
  if (chatType !== 'external-resource') showBanner(arrival, { muted, silentCallLine }, store);
};

/** Puts the message into its chat, an own one in place of the pending copy, and the chat on top. */
const keep = ({ chatId, chatType, message, users }: Arrival, { dispatch }: AppStore) => {
  dispatch(usersActions.upsertMany(users));
  dispatch(messagesActions.received({ chatKey: chatKey(chatId, chatType), message }));
  const preview = previewOf(message);
  dispatch(chatsActions.bump({ chatId, chatType, order: message.date, preview }));
};

/** The busiest event of all: nothing here may look through every chat. */
export const messageArrived = (arrival: Arrival, store: AppStore) => {
  const { chatId, chatType, message } = arrival;
  const { from, attachments } = message;
  const key = chatKey(chatId, chatType);
  const { auth, chats } = store.getState();
  const isOwn = from != null && from === auth.userId;
  if (chatType === 'channel') {
    keep(arrival, store);
    if (!isOwn) announcePost(arrival, store);
    return;
  }

  const isSubscribed = chats.items.isAmongFirst(TYPING_SUBSCRIBE_LIMIT, key);
  keep(arrival, store);
  for (const author of forwardAuthorIds(attachments)) void bufferUserHydration(store, author);
  if (!isSubscribed) subscribeTypingForChats([{ id: chatId, type: chatType }]);
  if (from == null) return;
  // Whoever has sent it types no more.
  store.dispatch(typingActions.clearTyping({ chatKey: key, userId: from }));
  if (isOwn) return;
  if (chatType === 'user' || chatType === 'group') void bufferUserHydration(store, from);
  announceMessage(arrival, store);
};
