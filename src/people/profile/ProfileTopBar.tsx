/*
 * Lays a bar over the top of a profile, with an optional way back and a button that opens the
 * editor. Without the right to edit, that button stays in place but is dimmed and takes no
 * presses.
 */
import { StyleSheet, View } from 'react-native';

import { useOpenEditProfile } from '@/navigation/openFunctions';
import { Pressable } from '@/platform/Pressable';
import { FrostedButton, FrostedSurface } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

interface ProfileTopBarProps {
  /** Nothing leads back from a pane that was opened first. */
  onBack?: () => void;
  canEdit: boolean;
}

export function ProfileTopBar({ onBack, canEdit }: ProfileTopBarProps) {
  const openEditor = useOpenEditProfile();
  return (
    <View style={styles.bar}>
      {onBack && (
        <FrostedButton
          name="chevron-left"
          iconSize={28}
          accessibilityLabel="Назад"
          onPress={onBack}
        />
      )}
      <Pressable
        role="button"
        accessibilityLabel="Изменить профиль"
        disabled={!canEdit}
        hitSlop={8}
        onPress={openEditor}
        style={({ pressed }) => [styles.edit, (pressed || !canEdit) && styles.dimmed]}
      >
        <FrostedSurface style={styles.pill} contentStyle={styles.label}>
          <Text weight="semibold" numberOfLines={1}>
            Изм.
          </Text>
        </FrostedSurface>
      </Pressable>
    </View>
  );
}

/**
 * Half of it, 22, rounds the ends of the pill fully. With a `hitSlop` of 8 on each side the button
 * can be pressed over a height of 60.
 */
const HEIGHT = 44;
const { space } = theme;

/**
 * `box-none` lets touches between the buttons through to what lies below. The automatic margin
 * keeps the edit button at the far end even when there is no back button.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', paddingHorizontal: space.md, pointerEvents: 'box-none' },
  edit: { marginStart: 'auto' },
  pill: { borderRadius: HEIGHT / 2 },
  label: { minHeight: HEIGHT, justifyContent: 'center', paddingHorizontal: space.lg },
  dimmed: { opacity: 0.4 },
});
