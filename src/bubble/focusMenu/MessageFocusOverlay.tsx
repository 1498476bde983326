/*
 * Shows the menu of a message over the conversation, with the bubble lifted between a reaction bar
 * and a menu card. Bar and card are first laid out unseen; their sizes go into `focusLayout`, and
 * the places it gives let the menu open and the bubble fly to its slot. With `confirm` the same
 * card shows a question in place of the actions. Closing by Escape, by a press on the background
 * or by a drag goes through `leave`, which steps back from a question first.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View, type LayoutChangeEvent } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';

import type { Rect, Size } from '@/lib/geometry';
import { clipped } from '@/platform/clipped';
import { onEscape } from '@/platform/hardwareBack';
import { Pressable } from '@/platform/Pressable';
import { useReducedMotion } from '@/platform/reducedMotion';
import { DOUBLE_PRESS_MS } from '@/ui/doublePress';
import { ChatWallpaper } from '@/ui/layout/ChatWallpaper';
import { useMakingWay } from '@/ui/makingWay';
import type { ActionSheetButton, SheetReactions } from '@/ui/sheet';
import type { ChoiceHost } from '@/ui/sheet/host';
import { MenuCard, useMovingBox } from '@/ui/sheet/MenuCard';
import { MENU_MAX_WIDTH } from '@/ui/sheet/menuGeometry';
import { ReactionBar } from '@/ui/sheet/ReactionBar';
import { SheetBody } from '@/ui/sheet/SheetBody';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

import { CloseDrag } from './CloseDrag';
import { focusLayout } from './focusLayout';
import { LiftedBubble } from './LiftedBubble';
import { useFocusArea } from './useFocusArea';
import { useFocusMotion } from './useFocusMotion';

interface MessageFocusOverlayProps {
  /** Where the bubble stood at the long press, in window coordinates. */
  rect: Rect;
  buttons: readonly ActionSheetButton[];
  reactions?: SheetReactions;
  /** Replaces the buttons by a question. */
  confirm?: { title: string };
  /** The bubble, to take its picture. */
  snapNode?: View;
  /** Stands in for the picture. */
  fallbackText: string;
  onClose: () => void;
  onRunConfirm: () => void;
  onCancelConfirm: () => void;
}

const RESIZE_MS = 180;
/** The pressed bubble sinks for a moment before it is lifted. */
const SINK_MS = 100;
/** A picture that takes longer appears in the open menu. */
const PATIENCE_MS = 300;

/** What was chosen decides by itself whether the menu closes. */
const host: ChoiceHost = { choose: (action) => action?.() };

/** The menu of one message: its bubble rises out of the conversation, between reactions and actions. */
export function MessageFocusOverlay(props: MessageFocusOverlayProps) {
  const { rect, buttons, reactions, confirm, snapNode } = props;
  const styles = useThemedStyles(createStyles);
  const isReduced = useReducedMotion();
  const { safe, within, viewProps } = useFocusArea();

  const [barSize, setBarSize] = useState<Size>();
  // The size with the actions in it. It stays as it is while a question is shown, whereas
  // `contentHeight` follows whatever the card holds.
  const [menuSize, setMenuSize] = useState<Size>();
  const [contentHeight, setContentHeight] = useState(0);
  const needsBar = !!reactions?.items.length;
  // Undefined until the window area, the card and, if there are reactions, the bar have been
  // measured. Without reactions the bar must not be waited for.
  const layout =
    safe && menuSize && (barSize || !needsBar)
      ? focusLayout({ safe, bubble: rect, menu: menuSize, reactions: barSize })
      : undefined;

  // Without a node there will be no picture, so there is nothing to wait for.
  const [hasPicture, setHasPicture] = useState(!snapNode);
  const hasSunk = useHasPassed(SINK_MS) || isReduced;
  const isLate = useHasPassed(PATIENCE_MS);
  // Opens at the earliest after the sinking, which reduced motion skips. A missing picture holds
  // it back for 300 ms at most; then the fallback text stands in.
  const isOpen = !!layout && hasSunk && (hasPicture || isLate);
  const { backdrop, flight, surface } = useFocusMotion(isOpen, isReduced);

  const resizeMs = isReduced ? 0 : RESIZE_MS;
  // Takes the height of the current content, capped by the layout, so the card moves to its new
  // size when the question replaces the actions.
  const box = useMovingBox(
    layout && { ...layout.menu, height: Math.min(contentHeight, layout.menuMaxHeight) },
    resizeMs,
  );
  const fadeIn = useAnimatedStyle(() => ({ opacity: backdrop.get() }));
  const appear = useAnimatedStyle(() => ({
    opacity: surface.get(),
    transform: [{ scale: 0.96 + 0.04 * surface.get() }],
  }));
  // Shared by two: `MenuCard` gets it along with its content, and `CloseDrag` gives up its gesture
  // while it is above 0, so a drag in a scrolled menu does not close it.
  const scrolled = useSharedValue(0);

  const leave = confirm ? props.onCancelConfirm : props.onClose;
  // The effect below subscribes only once. The effect event lets that one handler call the latest
  // `leave`, with or without a question; a plain closure would keep the first.
  const escape = useEffectEvent(() => leave());
  useEffect(() => onEscape(() => escape()), []);
  // Gets `onClose` and not `leave`: making way skips the step back from the question to the
  // actions.
  useMakingWay(props.onClose);
  const measureMenu = ({ nativeEvent }: LayoutChangeEvent) => {
    const { width, height } = nativeEvent.layout;
    setContentHeight(height);
    // The question takes over the place of the actions.
    if (!confirm) setMenuSize({ width, height });
  };

  // Later children lie on top. The background press area is under the bubble and the surfaces,
  // which let touches between their parts through to it; `SecondPress` comes last to cover
  // everything. The surfaces are rendered as soon as `safe` is known, since they must be laid out
  // to be measured, but take no touches until the menu is open.
  return (
    <View {...viewProps} role="dialog" aria-modal style={styles.overlay}>
      <Animated.View style={[styles.backdrop, fadeIn]}>
        <ChatWallpaper />
      </Animated.View>
      <Pressable
        role="button"
        accessibilityLabel="Закрыть"
        onPress={leave}
        style={StyleSheet.absoluteFill}
      />
      <LiftedBubble
        from={within(rect)}
        slot={layout?.bubble}
        flight={flight}
        view={snapNode}
        isVisible={isOpen}
        fallbackText={props.fallbackText}
        onPicture={() => setHasPicture(true)}
      />
      {safe && (
        <CloseDrag onClose={leave} scrolled={scrolled}>
          <View style={[styles.surfaces, !isOpen && styles.untouchable]}>
            <Animated.View
              style={[
                styles.bar,
                { left: safe.x, width: safe.width, top: layout?.reactions?.y },
                appear,
              ]}
            >
              <ReactionBar
                reactions={reactions}
                host={host}
                onLayout={({ nativeEvent }) => setBarSize(nativeEvent.layout)}
              />
            </Animated.View>
            <MenuCard
              id="zl-focus-menu"
              box={box}
              appear={appear}
              width={confirm && layout ? layout.menu.width : Math.min(MENU_MAX_WIDTH, safe.width)}
              maxHeight={layout?.menuMaxHeight}
              contentKey={confirm ? 'question' : 'actions'}
              scrolled={scrolled}
              onContentLayout={measureMenu}
            >
              <SheetBody
                inMenu
                host={host}
                request={confirm ? questionOf(confirm.title, props) : { buttons }}
              />
            </MenuCard>
          </View>
        </CloseDrag>
      )}
      {confirm && <SecondPress />}
    </View>
  );
}

/**
 * Neither button closes anything by itself: `host` only runs the action, and the callbacks from
 * the props decide what follows.
 */
const questionOf = (
  title: string,
  { onRunConfirm, onCancelConfirm }: MessageFocusOverlayProps,
): { title: string; buttons: readonly ActionSheetButton[] } => ({
  title,
  buttons: [
    { text: 'Удалить', style: 'destructive', onPress: onRunConfirm },
    { text: 'Отмена', style: 'cancel', onPress: onCancelConfirm },
  ],
});

/** Takes the second press of those who press twice: by then there is something else under the finger. */
const SecondPress = () =>
  !useHasPassed(DOUBLE_PRESS_MS) && <View collapsable={false} style={StyleSheet.absoluteFill} />;

/**
 * `box-none` on the surfaces and the bar keeps these wide containers from catching presses meant
 * for the background, while their children still get theirs. The backdrop takes none at all.
 */
const createStyles = ({ color }: ThemeTokens) =>
  StyleSheet.create({
    overlay: { ...StyleSheet.absoluteFill, zIndex: 120, ...clipped },
    backdrop: {
      ...StyleSheet.absoluteFill,
      backgroundColor: color.chatBg,
      pointerEvents: 'none',
    },
    surfaces: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
    untouchable: { pointerEvents: 'none' },
    bar: { position: 'absolute', alignItems: 'center', pointerEvents: 'box-none' },
  });
