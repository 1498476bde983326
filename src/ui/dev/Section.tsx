import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Text } from '../text';
import { theme } from '../theme';

/** One heading of the gallery with what it shows; `wide` content keeps its own distance to the sides. */
export function Section(props: { title: string; wide?: boolean; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <Text variant="title" role="heading" style={styles.inset}>
        {props.title}
      </Text>
      <View style={[styles.content, !props.wide && styles.inset]}>{props.children}</View>
    </View>
  );
}

/** Things side by side that wrap when there are too many. */
export function Samples({ children }: { children: ReactNode }) {
  return <View style={styles.samples}>{children}</View>;
}

const { space } = theme;

const styles = StyleSheet.create({
  section: { gap: space.md },
  inset: { marginHorizontal: space.lg },
  content: { gap: space.md },
  samples: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.md },
});
