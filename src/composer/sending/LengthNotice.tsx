import { useDeferredValue } from 'react';
import { StyleSheet, View } from 'react-native';

import { MESSAGE_TEXT_MAX } from '@/messages/splitMessage';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { lengthNotice } from './rules';
import { useComposed, type Editor } from '../text/editor';

/** Says what becomes of a text that is too long for one message. */
export function LengthNotice({ editor, isEditing }: { editor: Editor; isEditing: boolean }) {
  const styles = useThemedStyles(createStyles);
  const longText = useComposed(editor, ({ text }) => (text.length > MESSAGE_TEXT_MAX ? text : ''));
  // Counting takes a while in a very long text; the keys come first.
  const notice = lengthNotice(useDeferredValue(longText), isEditing);
  if (!notice) return null;
  return (
    <View style={styles.line}>
      <View style={[styles.pill, isEditing && styles.danger]}>
        <Text variant="caption" color="onMedia">
          {notice}
        </Text>
      </View>
    </View>
  );
}

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    line: { alignItems: 'flex-end', pointerEvents: 'none' },
    pill: {
      paddingHorizontal: space.md,
      paddingVertical: space.xs,
      borderRadius: radius.pill,
      backgroundColor: color.scrimControl,
    },
    danger: { backgroundColor: color.danger },
  });
