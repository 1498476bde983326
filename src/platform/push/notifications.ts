import { requireNativeModule } from 'expo';
import * as Notifications from 'expo-notifications';

import type {
  ChannelSettings,
  ForegroundPresentation,
  NotificationChannel,
  NotificationContent,
  NotificationData,
  NotificationPermission,
  PresentedNotification,
} from './notifications.types';

/** Sets up a channel of high importance, whose notifications count on the app's icon. */
export const setChannel = async ({ id, ...channel }: NotificationChannel) => {
  await Notifications.setNotificationChannelAsync(id, {
    ...channel,
    importance: Notifications.AndroidImportance.HIGH,
    showBadge: true,
  });
};

export const IMPORTANCE_HIGH: number = Notifications.AndroidImportance.HIGH;
export const IMPORTANCE_NONE: number = Notifications.AndroidImportance.NONE;

export const listChannels = async (): Promise<ChannelSettings[]> =>
  (await Notifications.getNotificationChannelsAsync()).map(({ id, importance, sound }) => ({
    id,
    importance,
    sound,
  }));

export const readPermission = async (): Promise<NotificationPermission> => {
  const { granted, android } = await Notifications.getPermissionsAsync();
  return { granted, appImportance: android?.importance ?? null };
};

export const listPresented = async (): Promise<PresentedNotification[]> =>
  (await Notifications.getPresentedNotificationsAsync()).map(({ request }) => ({
    id: request.identifier,
    title: request.content.title,
    data: request.content.data ?? null,
    sticky: 'sticky' in request.content && request.content.sticky === true,
  }));

export const dismiss = Notifications.dismissNotificationAsync;
export const dismissAll = Notifications.dismissAllNotificationsAsync;

interface IconBadge {
  setCount(count: number): Promise<boolean>;
}

/** A module of our own: with 0, the notifications package takes every notification away. */
export const setBadgeCount = async (count: number) => {
  await requireNativeModule<IconBadge>('IconBadge').setCount(count);
};

export const present = async ({ channelId, ...content }: NotificationContent) => {
  // Without a channel the package makes one of its own.
  await Notifications.scheduleNotificationAsync({ content, trigger: { channelId } });
};

/** Asked for each notification that comes while the app is in front. */
export const setForegroundPresentation = (decide: () => ForegroundPresentation) =>
  Notifications.setNotificationHandler({ handleNotification: async () => decide() });

/** A tap on the push service's own notification is reported by that service too, and counts there. */
const tappedData = ({ notification }: Notifications.NotificationResponse) => {
  const { content, trigger } = notification.request;
  const isPush = trigger !== null && 'type' in trigger && trigger.type === 'push';
  return isPush ? null : (content.data ?? null);
};

/** The data of the notification whose tap started the app; given once, or a new root would open it again. */
export const takeLastTapped = (): NotificationData | null => {
  const response = Notifications.getLastNotificationResponse();
  if (response) Notifications.clearLastNotificationResponse();
  return response && tappedData(response);
};

export const onTapped = (handler: (data: NotificationData) => void) => {
  const subscription = Notifications.addNotificationResponseReceivedListener((response) => {
    const data = tappedData(response);
    Notifications.clearLastNotificationResponse();
    if (data) handler(data);
  });
  return () => subscription.remove();
};
