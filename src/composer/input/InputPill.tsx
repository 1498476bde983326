/*
 * Lays out the writing area: a rounded pill with the text field and the emoji button, and the
 * format bar above it. The field and the bar work on the same editor, while the owner decides
 * whether the emoji panel is open.
 */
import { StyleSheet, View } from 'react-native';

import { IconButton } from '@/ui/controls';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { FormatBar } from './FormatBar';
import { InputFields, MAX_HEIGHT, type InputFieldsProps } from './InputFields';
import { SmoothHeight } from './SmoothHeight';

interface InputPillProps extends InputFieldsProps {
  isEmojiOpen: boolean;
  onToggleEmoji: () => void;
}

/**
 * The bar is a sibling of the pill, not its child, because the pill hides what overflows and would
 * cut it off. The remaining props go to the fields unchanged.
 */
export function InputPill({ isEmojiOpen, onToggleEmoji, ...props }: InputPillProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.area}>
      <FormatBar editor={props.editor} />
      <View style={styles.pill}>
        <SmoothHeight>
          <InputFields {...props} />
        </SmoothHeight>
        <IconButton
          name="smile"
          accessibilityLabel="Эмодзи"
          color={isEmojiOpen ? 'accent' : 'ink'}
          onPress={onToggleEmoji}
        />
      </View>
    </View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    area: { flex: 1, minWidth: 0 },
    pill: {
      flexDirection: 'row',
      alignItems: 'flex-end',
      minHeight: 40,
      maxHeight: MAX_HEIGHT,
      paddingLeft: space.lg,
      overflow: 'hidden',
      borderRadius: radius.pill,
      backgroundColor: color.surface,
      boxShadow: `0 0 0 1px ${color.border}`,
    },
  });
