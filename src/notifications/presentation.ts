import { selectCallOnScreen } from '@/calls/selectors';
import { setChannel, setForegroundPresentation } from '@/platform/push/notifications';
import type { ForegroundPresentation } from '@/platform/push/notifications.types';
import type { AppStore } from '@/store/types';

/** A call isn't disturbed; the notification waits in the shade. */
export const foregroundPushPresentation = (isCallOnScreen: boolean): ForegroundPresentation => ({
  shouldShowBanner: !isCallOnScreen,
  shouldShowList: true,
  shouldPlaySound: !isCallOnScreen,
  // The number follows the store, which knows more than one push.
  shouldSetBadge: false,
});

/** Decides for the life of the app how notifications appear while it is in front. */
export const setupForegroundPresentation = (store: AppStore) =>
  setForegroundPresentation(() => foregroundPushPresentation(selectCallOnScreen(store.getState())));

/** The push service posts to the channel of this id, too: `firebase.json` names it. */
export const setupAndroidChannel = () =>
  setChannel({ id: 'messages', name: 'Сообщения', vibrationPattern: [0, 250, 250, 250] });
