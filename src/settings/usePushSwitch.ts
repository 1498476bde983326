import { useRef, useState } from 'react';

import { warnBg } from '@/lib/warnBg';
import { disablePush, enablePush } from '@/notifications/registration/registration';
import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

/** Shows what holds, not what was asked for: where pushes can't be turned on, the switch stays off. */
export const usePushSwitch = () => {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(selectMyUserId);
  const pushEnabled = useAppSelector(({ push }) => push.enabled);
  const [pushBusy, setPushBusy] = useState(false);
  // A second press can come before the first one has redrawn the switch.
  const isRunning = useRef(false);

  const togglePush = async (value: boolean) => {
    if (userId === null || isRunning.current) return;
    isRunning.current = true;
    setPushBusy(true);
    try {
      await (value ? dispatch(enablePush(userId)) : dispatch(disablePush(userId)));
    } catch (error) {
      warnBg('settings.push', error);
    }
    isRunning.current = false;
    setPushBusy(false);
  };

  return { pushEnabled, pushBusy, togglePush };
};
