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
