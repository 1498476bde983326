/** Opens what a tapped notification is about, and shows the pushes that come while the app is in front. */
import { warnBg } from '@/lib/warnBg';
import { loadHistory } from '@/messages/requests';
import type { Address } from '@/navigation/types';
import { onTapped, present, takeLastTapped } from '@/platform/push/notifications';
import type { NotificationData } from '@/platform/push/notifications.types';
import {
  getInitialChatMessage,
  onForegroundMessage,
  onNotificationOpened,
} from '@/platform/push/pushMessaging';
import type { PushMessage } from '@/platform/push/pushMessaging.types';
import { chatKey, type ChatRef } from '@/store/chatKey';
import type { AppStore } from '@/store/types';
import { catchUpChat } from '@/sync/catchUp/catchUpChat';
import { isExpandedNow } from '@/ui/layout/breakpoint';

import { decidePushOpen } from './decidePushOpen';
import { setupAndroidChannel } from '../presentation';
import { isMessagePush, parsePushTarget, type PushTarget, pushTargetRoute } from './pushTarget';

export interface PushNavigation {
  /** What the user sees. */
  currentPath(): string;
  open(route: Address): void;
  openChat(chat: ChatRef): void;
  /** Puts it in the place of what the user sees. */
  replace(route: Address): void;
}

const repost = ({ data, notification }: PushMessage) => {
  if (!isMessagePush(data)) return;
  const { title = 'Новое сообщение', body = '' } = notification ?? {};
  present({ title, body, data }).catch((error) => warnBg('push.repost', error));
};

export class PushOpener {
  /** Tapped before the session was there. */
  private pending: PushTarget | null = null;

  constructor(
    private readonly store: AppStore,
    private readonly navigation: PushNavigation,
  ) {}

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

  openPending() {
    if (!this.pending || this.store.getState().auth.phase !== 'authenticated') return;
    const target = this.pending;
    this.pending = null;
    if (target.kind === 'chat') return this.openChat(target);
    const isStoryOpen = this.navigation.currentPath() === '/story';
    this.navigation[isStoryOpen ? 'replace' : 'open'](pushTargetRoute(target));
  }

  private open(data?: NotificationData | null) {
    this.pending = parsePushTarget(data) ?? this.pending;
    this.openPending();
  }

  private openChat(target: PushTarget & ChatRef) {
    const { chatId, chatType } = target;
    const { chats, messages } = this.store.getState();
    const { catchUp, nav } = decidePushOpen({
      currentPath: this.navigation.currentPath(),
      focusedKey: chats.focused?.key ?? null,
      expanded: isExpandedNow(),
      chatId,
      chatType,
    });
    if (catchUp) {
      const isLoaded = messages.byChat.get(chatKey(chatId, chatType))?.loaded;
      void this.store.dispatch((isLoaded ? catchUpChat : loadHistory)(chatId, chatType));
    }
    if (nav === 'replace') this.navigation.replace(pushTargetRoute(target));
    else if (nav === 'navigate') this.navigation.openChat({ chatId, chatType });
  }
}
