import { localServer } from '../localServer';
import { shade } from './notifications.web';
import type { PushMessage } from './pushMessaging.types';

type Handler = (message: PushMessage) => void;

const STARTED_BY = 'started-by-push';

const newToken = () => `browser-${Math.random().toString(36).slice(2)}`;

let token = newToken();
const foregroundHandlers = new Set<Handler>();
const openedHandlers = new Set<Handler>();
const renewalHandlers = new Set<() => void>();
let handleInBackground: ((message: PushMessage) => Promise<void>) | undefined;
let stream: EventSource | undefined;

/**
 * Does with a push what a phone does: an app in front gets it, otherwise the shade shows it. For one without a text, the
 * app may run until the promise settles.
 */
export const deliverPush = (message: PushMessage) => {
  if (document.visibilityState === 'visible') {
    for (const handle of foregroundHandlers) handle(message);
    return;
  }
  const { notification } = message;
  if (!notification) return handleInBackground?.(message);
  shade.post({
    title: notification.title ?? null,
    body: notification.body ?? '',
    data: null,
    sticky: false,
    banner: true,
    sound: true,
    onTap: () => {
      for (const handle of openedHandlers) handle(message);
    },
  });
};

/** The next load of the page counts as a start by a tap on this notification. */
export const startByPush = (message: PushMessage) =>
  sessionStorage.setItem(STARTED_BY, JSON.stringify(message));

const dropToken = () => {
  stream?.close();
  stream = undefined;
  token = newToken();
};

/** The push service does it now and then. */
export const renewToken = () => {
  dropToken();
  for (const handle of renewalHandlers) handle();
};

// For the page's console and for tests that drive a page.
Object.assign(globalThis, { phone: { deliverPush, startByPush, renewToken, shade } });

export const getPushPermissionStatus = async () => 1;
export const requestPushPermission = async () => true;

/** From the first call on, the local server can push to this page. */
export const getFcmToken = async (): Promise<string | null> => {
  // Tests without a page hand their pushes over themselves.
  if (!stream && typeof EventSource !== 'undefined') {
    stream = new EventSource(`${localServer}/dev/pushes/${token}`);
    stream.onmessage = ({ data }) => deliverPush(JSON.parse(data));
  }
  return token;
};

export const hasPushService = async () => true;

export const deleteFcmToken = async () => {
  if (!navigator.onLine) throw new Error('offline');
  dropToken();
};

const listen =
  <Listener>(handlers: Set<Listener>) =>
  (handler: Listener) => {
    handlers.add(handler);
    return () => void handlers.delete(handler);
  };

export const setBackgroundHandler = (handler: (message: PushMessage) => Promise<void>) => {
  handleInBackground = handler;
};

export const onTokenRenewed = listen(renewalHandlers);
export const onForegroundMessage = listen(foregroundHandlers);
export const onNotificationOpened = listen(openedHandlers);

export const getInitialChatMessage = async (): Promise<PushMessage | null> => {
  try {
    const message = sessionStorage.getItem(STARTED_BY);
    sessionStorage.removeItem(STARTED_BY);
    return message && JSON.parse(message);
  } catch {
    // The browser keeps nothing of the site.
    return null;
  }
};
