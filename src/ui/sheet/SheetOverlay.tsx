/*
 * Draws the open sheet as a backdrop with one of three frames above it. A single motion object,
 * made here from the host and its state, serves both: the backdrop's opacity is computed from the
 * same progress, drag and height that the frame receives. A press on the backdrop cancels the
 * sheet, which also runs the action of its cancel button, if it has one.
 */
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import { clipped } from '@/platform/clipped';
import { Pressable } from '@/platform/Pressable';

import { useExpanded } from '../layout/breakpoint';
import { useJustOpened } from '../layout/JustOpened';
import { useThemedStyles, type ThemeTokens } from '../theme';
import { AnchoredMenu } from './AnchoredMenu';
import { BottomSheet } from './BottomSheet';
import { CenteredCard } from './CenteredCard';
import type { SheetHost, SheetState } from './host';
import { sheetBackdropOpacity } from './motion';
import type { SheetRequest } from './types';
import { useSheetMotion, type SheetMotion } from './useSheetMotion';

/** What each of the three presentations is given. */
export interface SheetFrameProps {
  host: SheetHost;
  state: SheetState;
  request: SheetRequest;
  motion: SheetMotion;
}

export function SheetOverlay(props: Omit<SheetFrameProps, 'motion'>) {
  const { host, state, request } = props;
  const styles = useThemedStyles(createStyles);
  const expanded = useExpanded();
  const motion = useSheetMotion(host, state);
  const { progress, drag, height } = motion;
  // The shared values are read inside the animated style, so the opacity follows them without a
  // React render for each frame.
  const backdrop = useAnimatedStyle(() => ({
    opacity: sheetBackdropOpacity(progress.get(), drag.get(), height.get()),
  }));

  const justOpened = useJustOpened(state.session);

  // An anchor wins over the window's width. Without one, a change of `expanded` while a sheet is
  // open swaps the component, so React mounts a new frame even though `layoutKey` is the same. A
  // menu that takes over another's place keeps both, and so its frame stays mounted.
  const Frame = request.anchor ? AnchoredMenu : expanded ? CenteredCard : BottomSheet;
  return (
    <View
      id="zl-action-overlay"
      role="dialog"
      aria-modal
      // While it closes, the screen below can be used already.
      style={[styles.overlay, state.closing && styles.closing]}
      {...justOpened}
    >
      <Animated.View style={[styles.backdrop, backdrop]}>
        <Pressable
          role="button"
          accessibilityLabel="Закрыть"
          style={StyleSheet.absoluteFill}
          onPress={() => host.cancel()}
        />
      </Animated.View>
      <Frame key={state.layoutKey} {...props} motion={motion} />
    </View>
  );
}

const createStyles = ({ color }: ThemeTokens) =>
  StyleSheet.create({
    overlay: { ...StyleSheet.absoluteFill, zIndex: 2000, ...clipped },
    closing: { pointerEvents: 'none' },
    backdrop: { ...StyleSheet.absoluteFill, backgroundColor: color.scrimControl },
  });
