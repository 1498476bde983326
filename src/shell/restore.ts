import { inAppNotifyActions } from '@/notifications/banner/slice';
import { loadSoundEnabled } from '@/notifications/banner/soundSetting';
import { bootstrap } from '@/session/bootstrap';
import type { AppStore } from '@/store/types';

/** Reads what the device has kept and connects, while the screens are still being made. */
export const restore = (store: AppStore) => {
  void store.dispatch(bootstrap());
  loadSoundEnabled().then(
    (enabled) => store.dispatch(inAppNotifyActions.setSoundEnabled(enabled)),
    () => {},
  );
};
