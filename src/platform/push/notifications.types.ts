export type NotificationData = Record<string, unknown>;

/** One line of the phone's notification shade. */
export interface PresentedNotification {
  id: string;
  title: string | null;
  /** The push service's own notifications are listed without it. */
  data: NotificationData | null;
  /** It shows something that goes on, such as a call. */
  sticky: boolean;
}

export interface NotificationContent {
  channelId: string;
  title: string;
  body: string;
  data: NotificationData;
}

/** How a notification appears while the app is in front. */
export interface ForegroundPresentation {
  shouldShowBanner: boolean;
  shouldShowList: boolean;
  shouldPlaySound: boolean;
  shouldSetBadge: boolean;
}

export interface NotificationChannel {
  id: string;
  name: string;
  /** Milliseconds of rest and vibration in turn. */
  vibrationPattern: number[];
}

/** What the user has made of a channel. */
export interface ChannelSettings {
  id: string;
  /** On the package's scale. */
  importance: number;
  /** Null when it is silent. */
  sound: unknown;
}

export interface NotificationPermission {
  granted: boolean;
  /** On the phone's scale; null when it isn't known. */
  appImportance: number | null;
}
