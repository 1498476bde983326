import { refreshPushRegistrationForVoip } from '@/notifications/registration/registration';
import type { AppStore } from '@/store/types';

import { keepCallsRunning } from './keepCallsRunning';
import { registerCallPushes } from './pushes/handleCallPush';
import { initSystemCalls, onVoipTokenUpdated } from './systemCalls';

/** Whatever ties calls to the phone; runs once. */
export const startSystemCalls = (store: AppStore) => {
  registerCallPushes();
  keepCallsRunning(store);
  initSystemCalls(store);
  onVoipTokenUpdated(() => void store.dispatch(refreshPushRegistrationForVoip()));
};
