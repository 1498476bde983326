import Constants from 'expo-constants';
import { ScrollView, StyleSheet } from 'react-native';

import { warnBg } from '@/lib/warnBg';
import { inAppNotifyActions } from '@/notifications/banner/slice';
import { saveSoundEnabled } from '@/notifications/banner/soundSetting';
import { logout } from '@/session/logout';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { NavRow, SwitchRow } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/layout/Card';
import { Screen, useContentCap } from '@/ui/layout/Screen';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { useOneAtATime } from '@/ui/useOneAtATime';

import { AccountRows, SupportRow, useOpenSettings } from './AccountRows';
import { OwnProfile } from './OwnProfile';
import { TextSizes } from './TextSizes';
import { ThemeModes } from './ThemeModes';
import { usePushSwitch } from './usePushSwitch';

const version = Constants.expoConfig?.version;

export function SettingsScreen() {
  const dispatch = useAppDispatch();
  const column = useContentCap();
  const { pushEnabled, pushBusy, togglePush } = usePushSwitch();
  const soundEnabled = useAppSelector(({ inAppNotify }) => inAppNotify.soundEnabled);
  const openSettings = useOpenSettings();
  // The server is told first, which takes a while on a poor connection.
  const [leave, isLeaving] = useOneAtATime(() => dispatch(logout()));

  const toggleSound = (value: boolean) => {
    dispatch(inAppNotifyActions.setSoundEnabled(value));
    saveSoundEnabled(value).catch((error) => warnBg('settings.sound', error));
  };

  return (
    <Screen edges={['top']} maxWidth={null}>
      <ScrollView contentContainerStyle={[column, styles.column]}>
        <OwnProfile />
        <AccountRows />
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
        <Card title="Оформление">
          <ThemeModes />
        </Card>
        <Card title="Размер текста">
          <TextSizes />
        </Card>
        <SupportRow />
        <Card>
          <NavRow
            icon="trash-2"
            label="Удалить аккаунт"
            onPress={() => openSettings('deleteAccount')}
          />
        </Card>
        <Card>
          <Button label="Выйти" kind="text" color="danger" busy={isLeaving} onPress={leave} />
        </Card>
        {version && (
          <Text variant="caption" muted style={styles.version}>
            v{version}
          </Text>
        )}
      </ScrollView>
    </Screen>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  column: { gap: space.xl, paddingHorizontal: space.lg, paddingBottom: space.xl },
  version: { textAlign: 'center' },
});
