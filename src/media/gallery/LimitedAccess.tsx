/*
 * Renders one row, a muted text beside a button, only when the permission's access is limited; in
 * every other case, a permission that is still undefined included, it renders nothing. A press
 * goes through useOneAtATime, whose second value drives the button's busy state.
 */
import { StyleSheet, View } from 'react-native';

import type { Permission } from '@/platform/permission';
import { Button } from '@/ui/controls/Button';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';
import { useOneAtATime } from '@/ui/useOneAtATime';

interface LimitedAccessProps {
  permission?: Permission;
  onAsk: () => Promise<unknown>;
}

/** Above the photos while the user shows the app only some of them. */
export function LimitedAccess({ permission, onAsk }: LimitedAccessProps) {
  const styles = useThemedStyles(createStyles);
  // Both hooks stand before the early return, because React needs the same hooks in the same order
  // whether the row shows or not.
  const [ask, isAsking] = useOneAtATime(onAsk);
  if (permission?.accessPrivileges !== 'limited') return null;
  return (
    <View style={styles.line}>
      <Text variant="preview" muted style={styles.text}>
        Доступны не все фото и видео
      </Text>
      <Button kind="text" label="Продолжить" busy={isAsking} onPress={() => void ask()} />
    </View>
  );
}

const createStyles = ({ space }: ThemeTokens) =>
  StyleSheet.create({
    line: { flexDirection: 'row', alignItems: 'center', paddingLeft: space.lg },
    text: { flex: 1 },
  });
