/*
 * Gives a settings switch its value, its busy flag and its action. The value comes from the store,
 * not from the press, so a failed attempt needs no undoing here.
 */
import { warnBg } from '@/lib/warnBg';
import { disablePush, enablePush } from '@/notifications/registration/registration';
import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useOneAtATime } from '@/ui/useOneAtATime';

/** Where pushes can't be turned on, it goes back. */
export const usePushSwitch = () => {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(selectMyUserId);
  // Pending counts as on, so the switch doesn't wait for the registration to finish.
  const pushEnabled = useAppSelector(({ push }) => push.enabled || push.pending);

  const [togglePush, pushBusy] = useOneAtATime(async (value: boolean) => {
    if (userId === null) return;
    try {
      await (value ? dispatch(enablePush(userId)) : dispatch(disablePush(userId)));
    } catch (error) {
      warnBg('settings.push', error);
    }
  });

  return { pushEnabled, pushBusy, togglePush };
};
