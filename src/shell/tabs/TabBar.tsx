import type { BottomTabBarProps } from 'expo-router/js-tabs';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { selectBadgeChatsCount } from '@/chats/unread/badge';
import { PlainView } from '@/platform/PlainView';
import { Pressable } from '@/platform/Pressable';
import { useAppSelector } from '@/store/hooks';
import { reportTabPressLatency } from '@/sync/resumeLatency';
import { Badge, Icon, type IconName } from '@/ui/controls';
import { pluralRu } from '@/ui/format/plural';
import { Text, useTextScaleFactor } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

const ICONS: Partial<Record<string, IconName>> = {
  contacts: 'users',
  calls: 'phone',
  index: 'message-circle',
  settings: 'settings',
};

const UNREAD_CHATS = ['непрочитанный чат', 'непрочитанных чата', 'непрочитанных чатов'] as const;

/** The router's own bar draws every icon twice, and takes a tenth of the way to the first chat. */
export function TabBar({ state, descriptors, navigation }: BottomTabBarProps) {
  const styles = useThemedStyles(createStyles);
  const { bottom, left, right } = useSafeAreaInsets();
  const unread = useAppSelector(selectBadgeChatsCount);

  const press = (index: number) => {
    const { key, name, params } = state.routes[index];
    reportTabPressLatency();
    const { defaultPrevented } = navigation.emit({
      type: 'tabPress',
      target: key,
      canPreventDefault: true,
    });
    if (index !== state.index && !defaultPrevented) navigation.navigate(name, params);
  };
  const besideSystemBars = {
    height: BAR_HEIGHT + bottom,
    paddingBottom: bottom,
    // The same on both sides, so that the tabs stay in the middle.
    paddingHorizontal: Math.max(left, right),
  };
  return (
    <PlainView role="tablist" style={[styles.bar, besideSystemBars]}>
      {state.routes.map(({ key, name }, index) => (
        <Tab
          key={key}
          title={descriptors[key].options.title}
          icon={ICONS[name]!}
          unread={name === 'index' ? unread : 0}
          isSelected={index === state.index}
          onPress={() => press(index)}
        />
      ))}
    </PlainView>
  );
}

interface TabProps {
  title?: string;
  icon: IconName;
  unread: number;
  isSelected: boolean;
  onPress: () => void;
}

function Tab({ title, icon, unread, isSelected, onPress }: TabProps) {
  const styles = useThemedStyles(createStyles);
  const color = isSelected ? 'accent' : 'textMuted';
  const fontSize = Math.min(LABEL_SIZE * useTextScaleFactor(), MAX_LABEL_SIZE);
  return (
    <Pressable
      role="tab"
      aria-selected={isSelected}
      aria-label={unread > 0 ? `${title}, ${unread} ${pluralRu(unread, UNREAD_CHATS)}` : undefined}
      onPress={onPress}
      android_ripple={RIPPLE}
      style={styles.tab}
    >
      <PlainView>
        <Icon name={icon} size={24} color={color} />
        {unread > 0 && (
          <PlainView style={styles.badge}>
            <Badge count={unread} />
          </PlainView>
        )}
      </PlainView>
      <Text
        weight="medium"
        color={color}
        numberOfLines={1}
        // What the phone's own font size may still add.
        maxFontSizeMultiplier={MAX_LABEL_SIZE / fontSize}
        style={{ fontSize }}
      >
        {title}
      </Text>
    </Pressable>
  );
}

/** Android's own sign of a press: a tab shows no other before its screen is there. */
const RIPPLE = { borderless: true };
/** Room for the labels of the largest text size. */
const BAR_HEIGHT = 60;
const LABEL_SIZE = 11;
/** The longest label just fits a quarter of the narrowest phone. */
const MAX_LABEL_SIZE = 13;

const createStyles = ({ color }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: color.border,
      backgroundColor: color.surface,
    },
    tab: { flex: 1, alignItems: 'center', gap: 2, paddingTop: 11 },
    // Begins over the icon and grows away from it.
    badge: { position: 'absolute', top: -6, left: 14 },
  });
