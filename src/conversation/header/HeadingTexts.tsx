import { StyleSheet, View } from 'react-native';

import { VerifiedBadge } from '@/ui/controls/VerifiedBadge';
import { Text } from '@/ui/text';

interface HeadingTextsProps {
  title: string;
  /** Null while it is still to come. */
  subtitle: string | null;
  online?: boolean;
  verified?: boolean;
}

export const HeadingTexts = ({ title, subtitle, online, verified }: HeadingTextsProps) => (
  <View style={styles.texts}>
    <View style={styles.titleLine}>
      <Text role="heading" variant="title" weight="bold" numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      {verified && <VerifiedBadge />}
    </View>
    {subtitle !== '' && (
      <Text variant="caption" color={online ? 'accentBlue' : 'textMuted'} numberOfLines={1}>
        {/* One that is to come has its line already, so that the title never moves. */}
        {subtitle ?? '\u00a0'}
      </Text>
    )}
  </View>
);

const styles = StyleSheet.create({
  texts: { flex: 1 },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  title: { flexShrink: 1 },
});
