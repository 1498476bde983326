import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

import { Layer } from '@/navigation/Layer';
import { ChatSelectionProvider, useChatSelection } from '@/navigation/paneSelection';
import { useExpanded } from '@/ui/layout/breakpoint';
import { useJustOpened } from '@/ui/layout/JustOpened';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { ChatDetailPane } from './ChatDetailPane';
import { ChatTabs } from './ChatTabs';
import { useMoveToPane } from './useMoveToPane';

export const TabsLayout = () => (
  <ChatSelectionProvider>
    <TabsAndPane />
  </ChatSelectionProvider>
);

/**
 * The tabs, and what was picked there: beside them on a wide screen, above them on a narrow one. Both keep their
 * place in the tree, so that nothing is lost when a tablet is turned.
 */
function TabsAndPane() {
  const styles = useThemedStyles(createStyles);
  const expanded = useExpanded();
  const isOpen = useChatSelection().selected !== null;
  const isAbove = isOpen && !expanded;
  useMoveToPane();
  const justOpened = useJustOpened(isAbove);
  return (
    <View style={styles.row} {...justOpened}>
      <Layer
        isOnTop={!isAbove}
        style={[expanded ? styles.sidebar : styles.fill, changes, isAbove && onceCovered]}
      >
        <AtEdges inner={expanded ? 'right' : undefined}>
          <ChatTabs />
        </AtEdges>
      </Layer>
      <Layer
        isOnTop={expanded || isOpen}
        style={[expanded ? styles.fill : styles.cover, styles.pane, changes, isAbove && fadesIn]}
      >
        <AtEdges inner={expanded ? 'left' : undefined}>
          <ChatDetailPane isBesideTabs={expanded} />
        </AtEdges>
      </Layer>
    </View>
  );
}

/** Where the two panes meet, nothing of the system's covers them. */
function AtEdges({ inner, children }: { inner?: 'left' | 'right'; children: ReactNode }) {
  const insets = useSafeAreaInsets();
  const own = inner ? { ...insets, [inner]: 0 } : insets;
  return <SafeAreaInsetsContext value={own}>{children}</SafeAreaInsetsContext>;
}

/**
 * Above the tabs the pane fades in, and they stay to be seen until it has. The way back takes no time, since nothing is
 * left in the pane that could fade.
 */
const FADE_MS = 160;
const changes = { transitionProperty: 'opacity', transitionDuration: 0 } as object;
const fadesIn = { transitionDuration: FADE_MS } as object;
const onceCovered = { transitionDelay: FADE_MS } as object;

const createStyles = ({ color, layout }: ThemeTokens) =>
  StyleSheet.create({
    row: { flex: 1, flexDirection: 'row' },
    fill: { flex: 1 },
    cover: StyleSheet.absoluteFill,
    sidebar: {
      width: layout.sidebar,
      borderRightWidth: StyleSheet.hairlineWidth,
      borderRightColor: color.border,
    },
    pane: { backgroundColor: color.bg },
  });
