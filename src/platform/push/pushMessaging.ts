import { getApp, getUtils } from '@react-native-firebase/app';
import {
  deleteToken,
  getInitialNotification,
  getMessaging,
  getToken,
  hasPermission,
  onMessage,
  onNotificationOpenedApp,
  onTokenRefresh,
  setBackgroundMessageHandler,
} from '@react-native-firebase/messaging';
import { PermissionsAndroid, Platform } from 'react-native';

import type { PushMessage } from './pushMessaging.types';

/** Before this level of Android, notifications are allowed until the user forbids them. */
const ASKS_FOR_PERMISSION_FROM = 33;

const AUTHORIZED = 1;
const PROVISIONAL = 2;

/** -1 when it can't be read. */
export const getPushPermissionStatus = async (): Promise<number> => {
  try {
    return await hasPermission(getMessaging());
  } catch {
    return -1;
  }
};

export const requestPushPermission = async () => {
  const status = await getPushPermissionStatus();
  if (status === AUTHORIZED || status === PROVISIONAL) return true;
  if (Number(Platform.Version) < ASKS_FOR_PERMISSION_FROM) return false;
  const answer = await PermissionsAndroid.request('android.permission.POST_NOTIFICATIONS');
  return answer === 'granted';
};

/** Names this installation to the push service; null when the service gives no name. */
export const getFcmToken = async () => {
  try {
    return (await getToken(getMessaging())) || null;
  } catch {
    return null;
  }
};

/** As in plugins/google-services.made-up.json. */
const isMadeUp = () => getApp().options.projectId?.startsWith('made-up');

/** Some phones lack the push service for good, and a build may have no project with it. */
export const hasPushService = async () => {
  try {
    if (isMadeUp()) return false;
    return (await getUtils().getPlayServicesStatus()).isAvailable;
  } catch {
    return false;
  }
};

/** From then on nothing reaches the phone that is sent to the old name. Fails without a connection. */
export const deleteFcmToken = () => deleteToken(getMessaging());

/** Without the phone's push services there is nothing to listen to. */
const listen = (subscribe: () => () => void) => {
  try {
    return subscribe();
  } catch {
    return () => undefined;
  }
};

/** The push service gives this installation another name now and then; the old one soon leads nowhere. */
export const onTokenRenewed = (handler: () => void) =>
  listen(() => onTokenRefresh(getMessaging(), handler));

/** Messages that arrive while the app is in front; the phone shows none of them by itself. */
export const onForegroundMessage = (handler: (message: PushMessage) => void) =>
  listen(() => onMessage(getMessaging(), handler));

/**
 * Messages without a text of their own that arrive while the app isn't in front. The phone starts the app
 * for them if need be, and lets it run until the promise settles.
 */
export const setBackgroundHandler = (handler: (message: PushMessage) => Promise<void>) => {
  try {
    setBackgroundMessageHandler(getMessaging(), handler);
  } catch {
    // Without the phone's push services none come.
  }
};

let lastTapped: string | undefined;

/** The package can tell of one tap twice, and again when the app's root is drawn anew. */
const isNewTap = ({ messageId }: { messageId?: string }) => {
  const isNew = !messageId || messageId !== lastTapped;
  lastTapped = messageId;
  return isNew;
};

/** A tap on a notification while the app ran in the background. */
export const onNotificationOpened = (handler: (message: PushMessage) => void) =>
  listen(() =>
    onNotificationOpenedApp(getMessaging(), (message) => {
      if (isNewTap(message)) handler(message);
    }),
  );

/** The message whose notification started the app. */
export const getInitialChatMessage = async (): Promise<PushMessage | null> => {
  try {
    const message = await getInitialNotification(getMessaging());
    return message && isNewTap(message) ? message : null;
  } catch {
    return null;
  }
};
