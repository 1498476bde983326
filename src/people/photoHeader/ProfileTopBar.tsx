/*
 * Lays out a row with a way back at the start and an edit pill at the end. A missing callback
 * means something different for each: without onBack its button is not rendered, while without
 * onEdit the pill keeps its place, disabled and dimmed.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { FrostedButton, FrostedSurface } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

interface ProfileTopBarProps {
  /** Nothing leads back from a pane that was opened first. */
  onBack?: () => void;
  editLabel: string;
  /** Only for those who may. */
  onEdit?: () => void;
}

/** What leads away from a profile stays above its photo. */
export function ProfileTopBar({ onBack, editLabel, onEdit }: ProfileTopBarProps) {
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
        accessibilityLabel={editLabel}
        disabled={!onEdit}
        hitSlop={8}
        onPress={onEdit}
        style={({ pressed }) => [styles.edit, (pressed || !onEdit) && styles.dimmed]}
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
 * Half of this rounds the pill's ends fully at its minimum height. PinnedBar counts the same 44 in
 * its own BAR.
 */
const HEIGHT = 44;
const { space } = theme;

/**
 * The automatic start margin keeps the pill at the end even without a back button, and box-none
 * lets touches between the two reach what lies beneath.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', paddingHorizontal: space.md, pointerEvents: 'box-none' },
  edit: { marginStart: 'auto' },
  pill: { borderRadius: HEIGHT / 2 },
  label: { minHeight: HEIGHT, justifyContent: 'center', paddingHorizontal: space.lg },
  dimmed: { opacity: 0.4 },
});
