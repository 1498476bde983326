/*
 * Draws a fixed row of tabs from a table, one in use and the others dimmed and announced as coming
 * soon. The tabs are plain views without a press handler, so nothing here changes the source.
 */
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

interface AttachTab {
  key: string;
  label: string;
  icon: IconName;
  enabled: boolean;
}

/**
 * One flag decides both whether a tab is available and whether it is the selected one, so just one
 * entry may have it set. A second would be drawn and announced as selected as well.
 */
const ATTACH_TABS: AttachTab[] = [
  { key: 'gallery', label: 'Галерея', icon: 'image', enabled: true },
  { key: 'file', label: 'Файл', icon: 'file', enabled: false },
  { key: 'location', label: 'Геопозиция', icon: 'map-pin', enabled: false },
];

/** Where things to attach come from. So far there is only one source. */
export function AttachSourceTabs() {
  const styles = useThemedStyles(createStyles);
  return (
    <View role="tablist" style={styles.tabs}>
      {ATTACH_TABS.map(({ key, label, icon, enabled }) => (
        <View
          key={key}
          role="tab"
          aria-selected={enabled}
          aria-disabled={!enabled}
          accessibilityLabel={enabled ? label : `${label} — скоро`}
          style={[styles.tab, enabled ? styles.active : styles.disabled]}
        >
          <Icon name={icon} size={20} color={enabled ? 'accent' : 'ink'} />
          <Text
            variant="caption"
            weight="medium"
            numberOfLines={1}
            color={enabled ? 'accent' : 'ink'}
          >
            {label}
          </Text>
        </View>
      ))}
    </View>
  );
}

/**
 * The tabs share the width equally, whatever the length of their labels, which are cut to one
 * line.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    tabs: { flexDirection: 'row', gap: space.sm },
    tab: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      gap: 2,
      height: 48,
      borderRadius: radius.md,
    },
    active: { backgroundColor: color.accentSoft },
    disabled: { opacity: 0.45 },
  });
