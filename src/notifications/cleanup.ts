/** Takes notifications away once they are no news, and keeps the number on the app's icon. */
import { AppState } from 'react-native';

import { selectBadgeChatsCount, selectUnreadChatsCount } from '@/chats/unread/badge';
import { warnBg } from '@/lib/warnBg';
import { dismiss, dismissAll, listPresented, setBadgeCount } from '@/platform/push/notifications';
import type { PresentedNotification } from '@/platform/push/notifications.types';
import type { ChatKey } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import type { AppStore, RootState } from '@/store/types';
import { PASSING_MS } from '@/ui/useIsInForeground';

import {
  clearedChatKeys,
  isSweepableNotification,
  notificationBelongsToChat,
  pushTitleOf,
} from './cleanupRules';

const dismissWhere = async (tag: string, goes: (shown: PresentedNotification) => boolean) => {
  try {
    const gone = (await listPresented()).filter(goes);
    await Promise.all(gone.map(({ id }) => dismiss(id)));
  } catch (error) {
    warnBg(tag, error);
  }
};

const dismissForChats = (state: RootState, keys: ChatKey[]) => {
  const chats = keys.map((key) => [key, pushTitleOf(state, key)] as const);
  return dismissWhere('push.dismissRead', (shown) =>
    chats.some(([key, title]) => notificationBelongsToChat(shown, key, title)),
  );
};

export const dismissDeletedMessageNotification = (messageId: number) =>
  dismissWhere('push.dismissDeleted', ({ data }) => String(data?.messageId) === String(messageId));

export const clearNotificationsOnLogout = async () => {
  for (const result of await Promise.allSettled([dismissAll(), setBadgeCount(0)])) {
    if (result.status === 'rejected') warnBg('push.clearOnLogout', result.reason);
  }
};

let isLooking = AppState.currentState === 'active';

/** The open chat, while somebody looks at it: what comes for a chat that was left open is news. */
const watchedChat = ({ chats }: RootState) => (isLooking ? chats.focused?.key : undefined);

/** Since nobody looked when the last chat was read. */
let isSweepPutOff = false;

/**
 * Waits until somebody looks at the app: without data, the news of channels and stories can't be told from messages.
 */
const sweepMessageNotifications = () => {
  isSweepPutOff = !isLooking;
  if (isLooking) void dismissWhere('push.sweepRead', isSweepableNotification);
};

/** While the connection was down, notifications may have come for what is read or open by now. */
let isSnapshotAwaited = false;

/** Called after each snapshot of what is unread. */
export const noteUnreadSnapshot = (store: AppStore) => {
  const state = store.getState();
  if (!isSnapshotAwaited) return;
  isSnapshotAwaited = false;
  if (!state.unread.live) return;
  const watched = watchedChat(state);
  if (selectUnreadChatsCount(state) === 0) sweepMessageNotifications();
  else if (watched) void dismissForChats(state, [watched]);
};

/** Follows the store, and the user's coming and going, for the life of the app. */
export const setupNotificationCleanup = (store: AppStore) => {
  let before = store.getState();
  let watchedBefore = watchedChat(before);
  /** Null until what is unread is known for certain. */
  let badge: number | null = null;
  let unreadChats: number | null = null;

  const followUnread = (state: RootState) => {
    if (!state.unread.live) {
      badge = unreadChats = null;
      return;
    }
    const nextBadge = selectBadgeChatsCount(state);
    if (nextBadge !== badge) {
      badge = nextBadge;
      setBadgeCount(nextBadge).catch((error) => warnBg('push.badgeSync', error));
    }
    unreadChats = selectUnreadChatsCount(state);
  };

  const follow = () => {
    const state = store.getState();
    const { connection, unread } = before;
    before = state;

    if (state.connection.status === 'connected' && connection.status !== 'connected') {
      isSnapshotAwaited = true;
    }
    const watched = watchedChat(state);
    const keys = watched && watched !== watchedBefore ? [watched] : [];
    watchedBefore = watched;
    if (state.unread !== unread) {
      const hadUnread = unreadChats !== 0;
      followUnread(state);
      if (unreadChats === 0 && hadUnread) sweepMessageNotifications();
      if (state.unread.live) keys.push(...clearedChatKeys(unread.byChat, state.unread.byChat));
    }
    if (keys.length) void dismissForChats(state, keys);
  };
  store.subscribe(follow);

  let timer: ReturnType<typeof setTimeout>;
  const look = (isBack: boolean) => {
    isLooking = isBack;
    follow();
    // Over a new connection, the first snapshot decides.
    const isKnown = selectIsConnected(store.getState()) && !isSnapshotAwaited;
    if (isBack && isSweepPutOff && isKnown && unreadChats === 0) sweepMessageNotifications();
  };
  AppState.addEventListener('change', (state) => {
    clearTimeout(timer);
    if (state === 'active') timer = setTimeout(look, PASSING_MS, true);
    else look(false);
  });
};
