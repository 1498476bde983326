import { Children, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { theme, useTheme } from '@/ui/theme';

/** Round buttons that float over the list's lower corner. */
export function ListButtons({ children }: { children: ReactNode }) {
  const { color } = useTheme();
  const raised = [styles.raised, { backgroundColor: color.surface, borderColor: color.border }];
  return (
    <View pointerEvents="box-none" style={styles.buttons}>
      {Children.map(children, (button) => button && <View style={raised}>{button}</View>)}
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { position: 'absolute', right: 16, bottom: 12, gap: theme.space.sm },
  // On a white bubble, or in the dark, a frosted button alone would be lost.
  raised: {
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: theme.radius.full,
    boxShadow: '0 1px 6px rgba(0,0,0,0.16)',
  },
});
