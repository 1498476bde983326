/*
 * Keeps a notification shade in the page's memory. `present` asks the current `decide` and posts
 * an entry; `tap` takes the entry away and runs its `onTap`, which hands the data to the handlers
 * from `onTapped`. The browser's push module posts here too, with an `onTap` that calls its own
 * handlers instead. Entries, badge and handlers are gone once the page reloads.
 */
import type {
  ChannelSettings,
  ForegroundPresentation,
  NotificationChannel,
  NotificationContent,
  NotificationData,
  NotificationPermission,
  PresentedNotification,
} from './notifications.types';

interface Entry extends PresentedNotification {
  body: string;
  /** Slid into view when it came. */
  banner: boolean;
  sound: boolean;
}

interface Posted extends Omit<Entry, 'id'> {
  onTap(): void;
}

let entries: (Entry & Posted)[] = [];
let lastId = 0;
let badge = 0;
/**
 * Until `setForegroundPresentation` replaces this, `present` drops what it is given.
 */
let decide = (): ForegroundPresentation => ({
  shouldShowBanner: false,
  shouldShowList: false,
  shouldPlaySound: false,
  shouldSetBadge: false,
});
const tapHandlers = new Set<(data: NotificationData) => void>();

/** A browser has no notification shade: this one is for tests and for the page's console. */
export const shade = {
  entries: (): Entry[] => entries.map(({ onTap, ...entry }) => entry),
  badge: () => badge,
  post(posted: Posted) {
    // Newest first. The count only goes up, so an id isn't used again after its entry is
    // dismissed.
    entries = [{ ...posted, id: String(++lastId) }, ...entries];
  },
  tap(id: string) {
    const entry = entries.find((other) => other.id === id);
    if (!entry) throw new Error(`No notification ${id}`);
    // Removed before the handler runs, so a handler that lists the shade no longer finds it, and a
    // second tap on the same id throws.
    remove(id);
    entry.onTap();
  },
};

const remove = (id: string) => {
  entries = entries.filter((entry) => entry.id !== id);
};

export const setChannel = async (channel: NotificationChannel) => {};

export const IMPORTANCE_HIGH = 6;
export const IMPORTANCE_NONE = 2;

export const listChannels = async (): Promise<ChannelSettings[]> => [
  { id: 'incoming_calls', importance: IMPORTANCE_HIGH, sound: 'default' },
];

export const readPermission = async (): Promise<NotificationPermission> => ({
  granted: true,
  appImportance: null,
});

export const listPresented = async (): Promise<PresentedNotification[]> => shade.entries();

export const dismiss = async (id: string) => remove(id);

export const dismissAll = async () => {
  entries = [];
};

export const setBadgeCount = async (count: number) => {
  badge = count;
};

export const present = async ({ title, body, data }: NotificationContent) => {
  const { shouldShowList, shouldShowBanner: banner, shouldPlaySound: sound } = decide();
  // One of the two is enough: with the list on and the banner off, an entry is posted whose
  // `banner` is false.
  if (!shouldShowList && !banner) return;
  const onTap = () => {
    for (const handle of tapHandlers) handle(data);
  };
  shade.post({ title, body, data, sticky: false, banner, sound, onTap });
};

export const setForegroundPresentation = (next: () => ForegroundPresentation) => {
  decide = next;
};

/** A page is never started by a tap on one of these: they go with it. */
export const takeLastTapped = (): NotificationData | null => null;

export const onTapped = (handler: (data: NotificationData) => void) => {
  tapHandlers.add(handler);
  // A handler added twice is held once, so the first of its removers ends it.
  return () => void tapHandlers.delete(handler);
};
