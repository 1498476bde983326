/*
 * Shows the switches for notifications and for their sound. The first leaves its value, its busy
 * state and the change itself to `usePushSwitch`. The second reads the store, updates it at once
 * and saves the choice afterwards.
 */
import { warnBg } from '@/lib/warnBg';
import { inAppNotifyActions } from '@/notifications/banner/slice';
import { saveSoundEnabled } from '@/notifications/banner/soundSetting';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Card, SwitchRow } from '@/ui/cards';

import { usePushSwitch } from './usePushSwitch';

export function NotificationSwitches() {
  const dispatch = useAppDispatch();
  const { pushEnabled, pushBusy, togglePush } = usePushSwitch();
  const soundEnabled = useAppSelector(({ inAppNotify }) => inAppNotify.soundEnabled);

  const toggleSound = (value: boolean) => {
    dispatch(inAppNotifyActions.setSoundEnabled(value));
    // A failed save is only logged, and the store isn't put back, so the switch keeps showing the
    // new value.
    saveSoundEnabled(value).catch((error) => warnBg('settings.sound', error));
  };

  return (
    <Card>
      <SwitchRow
        icon="bell"
        label="Уведомления"
        value={pushEnabled}
        busy={pushBusy}
        onChange={togglePush}
      />
      <SwitchRow
        icon="volume-2"
        label="Звук уведомлений"
        value={soundEnabled}
        onChange={toggleSound}
        divided
      />
    </Card>
  );
}
