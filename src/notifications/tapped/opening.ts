/** Opens what a tapped notification is about, and shows the pushes that come while the app is in front. */
import { warnBg } from '@/lib/warnBg';
import { loadHistory } from '@/messages/requests';
import { hasPaneNow } from '@/navigation/paneSelection';
import type { Address } from '@/navigation/types';
import { onTapped, present, takeLastTapped } from '@/platform/push/notifications';
import type { NotificationData } from '@/platform/push/notifications.types';
import {
  getInitialChatMessage,
  onForegroundMessage,
  onNotificationOpened,
} from '@/platform/push/pushMessaging';
import type { PushMessage } from '@/platform/push/pushMessaging.types';
import { isLoginPhase } from '@/session/slice';
import { chatKey, type ChatKey, type ChatRef } from '@/store/chatKey';
import type { AppStore } from '@/store/types';
import { catchUpChat } from '@/sync/catchUp/catchUpChat';
import { makeWay } from '@/ui/makingWay';

import { decidePushOpen } from './decidePushOpen';
import { MESSAGES_CHANNEL, setupAndroidChannel } from '../presentation';
import { isMessagePush, parsePushTarget, type PushTarget, pushTargetRoute } from './pushTarget';
import { pushOwner } from '../registration/registration';

/**
 * PushOpener reaches the router through this alone, so a test can pass plain mocks.
 */
export interface PushNavigation {
  /** What the user sees. */
  currentPath(): string;
  open(route: Address): void;
  openChat(chat: ChatRef): void;
  /** Puts it in the place of what the user sees. */
  replace(route: Address): void;
}

/**
 * A push without a notification part still gets the default title and an empty body, provided its
 * data names a message. A failure to post is only logged, since nothing waits for the result.
 */
const repost = ({ data, notification }: PushMessage) => {
  if (!isMessagePush(data)) return;
  const { title = 'Новое сообщение', body = '' } = notification ?? {};
  present({ channelId: MESSAGES_CHANNEL, title, body, data }).catch((error) =>
    warnBg('push.repost', error),
  );
};

interface Tapped {
  target: PushTarget;
  /** Whose notification it was; null when that isn't known. */
  user: Promise<number | null>;
  /** The chat that was open then. */
  openChat: ChatKey | null;
}

/**
 * Holds at most one tapped notification and opens it once the session allows. Taps enter through
 * open, which stores them in pending. openPending then tries at once, and is called again by the
 * hook whenever the phase changes.
 */
export class PushOpener {
  /** It may have been tapped before the session was there. */
  private pending: Tapped | null = null;

  constructor(
    private readonly store: AppStore,
    private readonly navigation: PushNavigation,
  ) {}

  /**
   * Call it once per mount and run the returned function to unsubscribe. The last tap is read
   * synchronously, while the initial message comes later by promise and replaces a tap that is
   * still pending.
   */
  listen() {
    setupAndroidChannel().catch((error) => warnBg('push.channel', error));
    void getInitialChatMessage().then((message) => this.open(message?.data));
    const endings = [
      onNotificationOpened(({ data }) => this.open(data)),
      onTapped((data) => this.open(data)),
      onForegroundMessage(repost),
    ];
    this.open(takeLastTapped());
    return () => endings.forEach((end) => end());
  }

  /**
   * May run several times for one tap, from open and from a phase change. Outside 'authenticated'
   * the tap stays pending, unless its user is unknown and a login phase has begun; then it is
   * dropped.
   */
  async openPending() {
    const { pending } = this;
    if (!pending) return;
    const user = await pending.user;
    const { phase, userId } = this.store.getState().auth;
    const isReady = phase === 'authenticated';
    // Whoever signs in next may be somebody else.
    const isNobodys = user === null && isLoginPhase(phase);
    // During the await a newer tap may have replaced this one, or a parallel call may have taken
    // it. Comparing the objects stops both cases, so one tap isn't opened twice.
    if (this.pending !== pending || !(isReady || isNobodys)) return;
    this.pending = null;
    // With owner 1 and user 2 signed in, the tap is dropped here. An unknown owner passes if the
    // session is ready.
    if (isNobodys || (user !== null && user !== userId)) return;
    const { target, openChat } = pending;
    // Without a connection, the user may have opened another chat from the list meanwhile.
    const openNow = this.chatInFront();
    // If chat A was in front at the tap and B is now, B stays. With no chat in front, the target
    // opens.
    if (openNow && openNow !== openChat) return;
    makeWay();
    if (target.kind === 'chat') return this.openChat(target);
    const isStoryOpen = this.navigation.currentPath() === '/story';
    this.navigation[isStoryOpen ? 'replace' : 'open'](pushTargetRoute(target));
  }

  /**
   * Data without a valid target returns early and leaves an earlier pending tap in place. The user
   * id is read now, before the owner is known, so a later sign-in can't change whom the tap
   * belongs to.
   */
  private open(data?: NotificationData | null) {
    const target = parsePushTarget(data);
    if (!target) return;
    const { userId } = this.store.getState().auth;
    const user = pushOwner().then((owner) => owner ?? userId);
    this.pending = { target, user, openChat: this.chatInFront() };
    void this.openPending();
  }

  private chatInFront() {
    return this.store.getState().chats.focused?.key ?? null;
  }

  private openChat(target: PushTarget & ChatRef) {
    const { chatId, chatType } = target;
    const { messages } = this.store.getState();
    const { catchUp, nav } = decidePushOpen({
      currentPath: this.navigation.currentPath(),
      focusedKey: this.chatInFront(),
      hasPane: hasPaneNow(),
      chatId,
      chatType,
    });
    // Fetching isn't awaited, so navigation follows at once. A chat already loaded only catches
    // up; one that isn't gets its history.
    if (catchUp) {
      const isLoaded = messages.byChat.get(chatKey(chatId, chatType))?.loaded;
      void this.store.dispatch((isLoaded ? catchUpChat : loadHistory)(chatId, chatType));
    }
    if (nav === 'replace') this.navigation.replace(pushTargetRoute(target));
    else if (nav === 'navigate') this.navigation.openChat({ chatId, chatType });
  }
}
