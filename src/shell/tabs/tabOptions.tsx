import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '@/ui/controls';
import { Text, useTextScaleFactor } from '@/ui/text';

const LABEL_SIZE = 11;
/** The longest label just fits a quarter of the narrowest phone. */
const MAX_LABEL_SIZE = 13;

interface Focus {
  focused: boolean;
}

const colorOf = ({ focused }: Focus) => (focused ? 'accent' : 'textMuted');

function TabLabel({ title, focused }: Focus & { title: string }) {
  const fontSize = Math.min(LABEL_SIZE * useTextScaleFactor(), MAX_LABEL_SIZE);
  return (
    <Text
      weight="medium"
      color={colorOf({ focused })}
      numberOfLines={1}
      // What the phone's own font size may still add.
      maxFontSizeMultiplier={MAX_LABEL_SIZE / fontSize}
      style={{ fontSize }}
    >
      {title}
    </Text>
  );
}

export const tabOptions = (title: string, icon: IconName, badge?: ReactNode) => ({
  title,
  tabBarIcon: (focus: Focus) => (
    <View>
      <Icon name={icon} size={24} color={colorOf(focus)} />
      <View style={styles.badge}>{badge}</View>
    </View>
  ),
  tabBarLabel: ({ focused }: Focus) => <TabLabel title={title} focused={focused} />,
});

const styles = StyleSheet.create({
  // Begins over the icon and grows away from it.
  badge: { position: 'absolute', top: -6, left: 14 },
});
