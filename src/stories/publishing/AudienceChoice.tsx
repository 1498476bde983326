/*
 * Draws the possible audiences of a story as a radio group, one pressable row each. The component
 * keeps no choice of its own: `chosen` comes from the parent, a press reports the row's audience
 * through `onChoose`, and the mark moves once the parent passes the new value back.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import type { StoryAudience } from '../types';

/**
 * The order here is the order on screen. `audience` is also the React key, so it must stay unique.
 */
const AUDIENCES: { audience: StoryAudience; title: string; text: string }[] = [
  { audience: 'everyone', title: 'Всем', text: 'Всем, у кого вы есть в контактах' },
  { audience: 'contacts', title: 'Моим контактам', text: 'Только тем, кого вы добавили сами' },
];

interface AudienceChoiceProps {
  chosen: StoryAudience;
  /**
   * Disables every row, the chosen one included, while the mark stays visible.
   */
  isFixed: boolean;
  /**
   * Also called for a press on the row that is already chosen.
   */
  onChoose: (audience: StoryAudience) => void;
}

export function AudienceChoice({ chosen, isFixed, onChoose }: AudienceChoiceProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View role="radiogroup" accessibilityLabel="Кому видно" style={styles.group}>
      <Text variant="caption" weight="semibold" muted style={styles.label}>
        КОМУ ВИДНО
      </Text>
      {AUDIENCES.map(({ audience, title, text }) => {
        // Drives the state for screen readers as well as border, weight and icon, so that they
        // can't disagree.
        const isChosen = audience === chosen;
        return (
          <Pressable
            key={audience}
            role="radio"
            aria-checked={isChosen}
            accessibilityLabel={title}
            disabled={isFixed}
            onPress={() => onChoose(audience)}
            style={({ pressed }) => [
              styles.row,
              isChosen && styles.chosen,
              pressed && styles.pressed,
            ]}
          >
            <View style={styles.texts}>
              <Text weight={isChosen ? 'bold' : 'regular'}>{title}</Text>
              <Text variant="caption" muted>
                {text}
              </Text>
            </View>
            <Icon
              name={isChosen ? 'check-circle' : 'circle'}
              size={22}
              color={isChosen ? 'accent' : 'textMuted'}
            />
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * `chosen` only recolours the border that `row` already has, so a choice doesn't shift the layout.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    group: { gap: space.sm },
    label: { marginHorizontal: space.lg },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingHorizontal: space.lg,
      paddingVertical: space.md,
      borderRadius: radius.md,
      borderWidth: 1,
      borderColor: color.border,
      backgroundColor: color.surface,
    },
    chosen: { borderColor: color.accent },
    pressed: { opacity: 0.7 },
    texts: { flex: 1, gap: 2 },
  });
