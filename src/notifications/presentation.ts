import { selectCallOnScreen } from '@/calls/selectors';
import { setChannel, setForegroundPresentation } from '@/platform/push/notifications';
import type { ForegroundPresentation } from '@/platform/push/notifications.types';
import type { AppStore } from '@/store/types';

import { arePushesFor } from './registration/registration';

/** A call isn't disturbed; the notification waits in the shade. */
const foregroundPushPresentation = (isCallOnScreen: boolean): ForegroundPresentation => ({
  shouldShowBanner: !isCallOnScreen,
  shouldShowList: true,
  shouldPlaySound: !isCallOnScreen,
  // The number follows the store, which knows more than one push.
  shouldSetBadge: false,
});

const HIDDEN: ForegroundPresentation = {
  shouldShowBanner: false,
  shouldShowList: false,
  shouldPlaySound: false,
  shouldSetBadge: false,
};

/** Decides for the life of the app how notifications appear while it is in front. */
export const setupForegroundPresentation = (store: AppStore) =>
  setForegroundPresentation(() => {
    const state = store.getState();
    // What still comes for somebody who has logged out is shown to nobody.
    if (!arePushesFor(state.auth.userId)) return HIDDEN;
    return foregroundPushPresentation(selectCallOnScreen(state));
  });

/** The push service posts to this channel, too: `firebase.json` names it. */
export const MESSAGES_CHANNEL = 'messages';

export const setupAndroidChannel = () =>
  setChannel({ id: MESSAGES_CHANNEL, name: 'Сообщения', vibrationPattern: [0, 250, 250, 250] });
