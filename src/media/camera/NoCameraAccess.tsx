/*
 * Tells the user that the camera is forbidden and offers the way to the app's settings, or out.
 * CameraCapture shows it once the permission is known to be refused and, where the system could
 * still ask, the user has answered.
 */
import { StyleSheet, View } from 'react-native';

import { openAppSettings } from '@/platform/appSettings';
import { Ionicon } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

export function NoCameraAccess({ onClose }: { onClose: () => void }) {
  return (
    <View style={styles.notice}>
      <Ionicon name="camera-outline" size={56} color="onMediaMuted" />
      <Text variant="h" color="onMedia" style={styles.text}>
        Нет доступа к камере
      </Text>
      <Text color="onMediaMuted" style={styles.text}>
        Разрешите доступ к камере в настройках, чтобы снимать фото и видео.
      </Text>
      <View style={styles.buttons}>
        <Button label="Открыть настройки" onPress={() => void openAppSettings()} />
        <Button kind="text" color="onMedia" label="Закрыть" onPress={onClose} />
      </View>
    </View>
  );
}

/**
 * There is no background here: the light text relies on the dark stage around it.
 */
const styles = StyleSheet.create({
  notice: {
    alignSelf: 'center',
    alignItems: 'center',
    gap: theme.space.md,
    maxWidth: theme.layout.form,
    padding: theme.space.xl,
  },
  text: { textAlign: 'center' },
  buttons: { alignSelf: 'stretch', gap: theme.space.sm, marginTop: theme.space.md },
});
