import { warnBg } from '@/lib/warnBg';
import { disablePush, enablePush } from '@/notifications/registration/registration';
import { selectMyUserId } from '@/session/selectors';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useOneAtATime } from '@/ui/useOneAtATime';

/** Shows what holds, not what was asked for: where pushes can't be turned on, the switch stays off. */
export const usePushSwitch = () => {
  const dispatch = useAppDispatch();
  const userId = useAppSelector(selectMyUserId);
  const pushEnabled = useAppSelector(({ push }) => push.enabled);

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
