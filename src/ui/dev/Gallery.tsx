/*
 * Puts the sample sections on one scrolling page under two rows of tabs that switch theme mode and
 * text size. The tabs read and write through useThemeMode and useTextSize, so this component holds
 * no copy of either choice. Both rows stand outside the ScrollView and stay in reach while it
 * scrolls.
 */
import { ScrollView, StyleSheet, View } from 'react-native';

import { SegmentedTabs } from '../controls';
import { Screen } from '../layout/Screen';
import { useBottomSlotPad } from '../layout/slotPads';
import { useTextSize } from '../text';
import { theme, useThemeMode } from '../theme';
import {
  AvatarSection,
  ButtonSection,
  DescriptionSection,
  PaneHeaderSection,
  TabsSection,
  TileSection,
} from './ControlSections';
import { FrostSection } from './FrostSection';
import { SheetSection } from './SheetSection';
import { ColorSection, TextSection } from './TokenSections';

/**
 * The literal keys let onSelect hand setMode one of "system", "light" or "dark" and not just any
 * string. "as const" also makes the list readonly, so it is spread into a new array to fit tabs.
 */
const MODES = [
  { key: 'system', label: 'Как в системе' },
  { key: 'light', label: 'Светлая' },
  { key: 'dark', label: 'Тёмная' },
] as const;

const SIZES = [
  { key: 'normal', label: 'Обычный' },
  { key: 'large', label: 'Крупный' },
  { key: 'xlarge', label: 'Очень крупный' },
] as const;

/** Every control of the kit in every state, for development and browser tests. */
export function Gallery() {
  const { mode, setMode } = useThemeMode();
  const { level, setLevel } = useTextSize();
  // Becomes padding inside the scrolled content, not around the ScrollView, so samples still pass
  // through that strip.
  const bottom = useBottomSlotPad(theme.space.xl);

  return (
    <Screen edges={['top']}>
      <View style={styles.settings}>
        <SegmentedTabs
          tabs={[...MODES]}
          selected={mode}
          onSelect={setMode}
          accessibilityLabel="Тема"
        />
        <SegmentedTabs
          tabs={[...SIZES]}
          selected={level}
          onSelect={setLevel}
          accessibilityLabel="Размер текста"
        />
      </View>
      <ScrollView contentContainerStyle={[styles.sections, { paddingBottom: bottom }]}>
        <TextSection />
        <ButtonSection />
        <AvatarSection />
        <TileSection />
        <TabsSection />
        <DescriptionSection />
        <PaneHeaderSection />
        <FrostSection />
        <SheetSection />
        <ColorSection />
      </ScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  settings: { paddingVertical: theme.space.sm },
  sections: { gap: theme.space.xl },
});
