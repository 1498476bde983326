import { StyleSheet, View } from 'react-native';

import { ChatSelectionProvider } from '@/navigation/paneSelection';
import { useExpanded } from '@/ui/layout/breakpoint';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { ChatDetailPane } from './ChatDetailPane';
import { ChatTabs } from './ChatTabs';
import { PaneCollapseBridge } from './PaneCollapseBridge';

/** The tabs; on a wide screen they stand in a column beside what was picked there. */
export function TabsLayout() {
  const styles = useThemedStyles(createStyles);
  const expanded = useExpanded();
  return (
    <ChatSelectionProvider>
      <View style={styles.row}>
        <View style={expanded ? styles.sidebar : styles.fill}>
          <ChatTabs />
        </View>
        {expanded && <ChatDetailPane />}
      </View>
      <PaneCollapseBridge expanded={expanded} />
    </ChatSelectionProvider>
  );
}

const createStyles = ({ color, layout }: ThemeTokens) =>
  StyleSheet.create({
    row: { flex: 1, flexDirection: 'row' },
    fill: { flex: 1 },
    sidebar: {
      width: layout.sidebar,
      borderRightWidth: StyleSheet.hairlineWidth,
      borderRightColor: color.border,
    },
  });
