import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '../controls/Icon';
import { Text } from '../text';
import { theme } from '../theme';

export interface EmptyNoteProps {
  icon?: IconName;
  title?: string;
  text?: string;
  /** What can be done about it. */
  children?: ReactNode;
  /** Nothing stands beside it, so it takes the middle. */
  isAlone?: boolean;
}

/** Stands where there is nothing to show, and says why. */
export function EmptyNote({ icon, title, text, children, isAlone }: EmptyNoteProps) {
  return (
    <View style={[styles.note, isAlone && styles.alone]}>
      {icon && <Icon name={icon} size={28} color="textMuted" />}
      {title && (
        <Text weight="semibold" style={styles.centred}>
          {title}
        </Text>
      )}
      {text && (
        <Text muted style={styles.centred}>
          {text}
        </Text>
      )}
      {children}
    </View>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  note: {
    alignItems: 'center',
    gap: space.md,
    paddingVertical: 64,
    paddingHorizontal: space.xl,
    maxWidth: 440,
    alignSelf: 'center',
  },
  alone: { flexGrow: 1, justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
