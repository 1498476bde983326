import { StyleSheet, View } from 'react-native';

import { Text } from '@/ui/text';

interface TwoLinesProps {
  title: string;
  detail: string;
  /** The title stands out in the accent colour. */
  accent?: boolean;
}

/** What a bar says. A blank keeps the place of an empty line. */
export const TwoLines = ({ title, detail, accent = false }: TwoLinesProps) => (
  <View style={styles.lines}>
    <Text
      variant="caption"
      weight="semibold"
      color={accent ? 'senderName' : 'ink'}
      numberOfLines={1}
    >
      {title}
    </Text>
    <Text variant="caption" muted numberOfLines={1}>
      {detail || ' '}
    </Text>
  </View>
);

const styles = StyleSheet.create({ lines: { flex: 1, justifyContent: 'center', gap: 2 } });
