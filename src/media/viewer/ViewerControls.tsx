/*
 * Lays the counter, the close button, the action bar and a passing message over the viewer's
 * pages. `page` picks the item, and useMediaActions runs what is pressed on it, giving back `busy`
 * for the bar and `flash` for the message. These parts are placed absolutely within a fragment, so
 * the parent has to fill the window.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Ionicon, OverlayButton } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import type { MediaItem } from '../mediaItem';
import { ActionBar } from './ActionBar';
import { useMediaActions, type ActionKind } from './useMediaActions';

/**
 * Kept from the window's top and bottom where the safe area asks for less: an inset of 0 becomes
 * 12, one of 47 stays. VideoPage adds it to ACTIONS_HEIGHT to end the video above the bar.
 */
export const LEAST_INSET = 12;
/** With a label of two lines. */
export const ACTIONS_HEIGHT = 80;
/**
 * Also the line height of the counter, which starts at the same top, so that its text stands level
 * with the cross.
 */
const CLOSE_SIZE = 40;
/** How far the shade begins above the buttons. */
const SHADE_RISE = 32;
/** From the edge inwards. */
const SHADE = ['rgba(0,0,0,0.7)', 'rgba(0,0,0,0.55)', 'rgba(0,0,0,0)'] as const;

interface ViewerControlsProps {
  items: readonly MediaItem[];
  /**
   * Counted from 0, and must lie within `items`, as the item is read without a check. The counter
   * shows one more.
   */
  page: number;
  isZoomed: boolean;
  onClose: () => void;
}

export function ViewerControls({ items, page, isZoomed, onClose }: ViewerControlsProps) {
  const { space } = useTheme();
  const styles = useThemedStyles(createStyles);
  const insets = useSafeAreaInsets();
  const top = Math.max(insets.top, LEAST_INSET);
  // The message is placed from it too, with ACTIONS_HEIGHT added even while zooming hides the bar,
  // so it doesn't jump.
  const bottom = Math.max(insets.bottom, LEAST_INSET);
  const item = items[page];
  // Held here and not in the action bar, so that a running action and its message outlive the bar
  // when the photo is enlarged.
  const { busy, flash, run } = useMediaActions(items, item);

  // This is the order of the buttons. A photo among several gets copy, save, share, saveAll; a
  // lone video gets just save and share.
  const actions: ActionKind[] = ['save', 'share'];
  if (item.type === 'image') actions.unshift('copy');
  if (items.length > 1) actions.push('saveAll');

  return (
    <>
      {items.length > 1 && (
        <View style={[styles.counter, { paddingTop: top }]}>
          <Shade at="top" />
          <Text
            variant="caption"
            weight="bold"
            color="onMedia"
            style={[styles.caption, styles.count]}
          >
            {`${page + 1} из ${items.length}`}
          </Text>
        </View>
      )}
      <OverlayButton
        label="Закрыть"
        size={CLOSE_SIZE}
        hitSlop={12}
        onPress={onClose}
        style={[styles.corner, { top, right: space.lg + insets.right }]}
      >
        <Ionicon name="close" size={28} color="onMedia" />
      </OverlayButton>
      {!isZoomed && (
        <View style={[styles.actions, { paddingBottom: bottom }]}>
          <Shade at="bottom" />
          <ActionBar actions={actions} busy={busy} onPress={run} />
        </View>
      )}
      {flash && (
        <View style={[styles.flashArea, { bottom: bottom + ACTIONS_HEIGHT + space.lg }]}>
          <View role="status" style={styles.flash}>
            <Text variant="caption" weight="bold" color="onMedia" style={styles.caption}>
              {flash}
            </Text>
          </View>
        </View>
      )}
    </>
  );
}

/** White letters need it on white photos. */
const Shade = ({ at }: { at: 'top' | 'bottom' }) => (
  <LinearGradient
    colors={SHADE}
    start={{ x: 0, y: at === 'top' ? 0 : 1 }}
    end={{ x: 0, y: at === 'top' ? 1 : 0 }}
    style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}
  />
);

/**
 * The counter and the message span the whole width, so they let touches through; otherwise they
 * would keep swipes from the pages beneath.
 */
const createStyles = ({ color, font, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    caption: { fontSize: font.size.caption + 1 },
    counter: {
      position: 'absolute',
      top: 0,
      left: 0,
      right: 0,
      paddingBottom: SHADE_RISE,
      alignItems: 'center',
      pointerEvents: 'none',
    },
    count: { lineHeight: CLOSE_SIZE },
    corner: { position: 'absolute' },
    actions: { position: 'absolute', left: 0, right: 0, bottom: 0, paddingTop: SHADE_RISE },
    flashArea: {
      position: 'absolute',
      left: 0,
      right: 0,
      alignItems: 'center',
      pointerEvents: 'none',
    },
    flash: {
      paddingHorizontal: space.lg,
      paddingVertical: space.sm,
      borderRadius: radius.full,
      backgroundColor: color.scrimControl,
    },
  });
