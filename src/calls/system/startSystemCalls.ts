/*
 * Starts the phone side of calls: push handling, the upkeep of running calls and the tie to the
 * call screen, all on one store. Afterwards a change of either token renews the push registration.
 */
import { warnBg } from '@/lib/warnBg';
import { refreshPushRegistrationForVoip } from '@/notifications/registration/registration';
import { onTokenRenewed } from '@/platform/push/pushMessaging';
import type { AppStore } from '@/store/types';

import { keepCallsRunning } from './keepCallsRunning';
import { registerCallPushes } from './pushes/handleCallPush';
import { onVoipTokenUpdated } from './screenNews';
import { tieCalls } from './systemCalls';

/** Whatever ties calls to the phone; runs once. */
export const startSystemCalls = (store: AppStore) => {
  registerCallPushes(store);
  keepCallsRunning(store);
  // Not awaited, so a phone without a call screen gets a warning and the token listeners below are
  // still set.
  tieCalls(store).catch((error) => warnBg('systemCall.init', error));
  const refresh = () => void store.dispatch(refreshPushRegistrationForVoip());
  onVoipTokenUpdated(refresh);
  onTokenRenewed(refresh);
};
