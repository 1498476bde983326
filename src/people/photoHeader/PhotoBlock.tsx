/*
 * Draws the photo part of a profile header in layers that fade into each other as the page
 * scrolls. The scroll position and its range turn into a share of the way to the collapsed state,
 * and the opacities follow that share on the UI thread without rendering. The same share gives a
 * level of openness, which is React state and decides which layer takes touches, which is hidden
 * from screen readers and whether the pager is locked. The page is kept here, since the pager, the
 * dots and the photo actions all go by it.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Extrapolation,
  interpolate,
  useAnimatedReaction,
  useAnimatedStyle,
  type SharedValue,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';

import { MediaPicture } from '@/media/MediaPicture';
import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { OverlayButton } from '@/ui/controls/OverlayButton';
import { useTheme, useThemedStyles, type ThemeColorName, type ThemeTokens } from '@/ui/theme';

import { ACTIONS, CLOSED, opennessAt, PAGES, shutAt, type HeaderGeometry } from './geometry';
import { PhotoPager } from './PhotoPager';

interface PhotoBlockProps {
  photoUris: readonly string[];
  geometry: HeaderGeometry;
  /** How far the scroller is scrolled. */
  y: SharedValue<number>;
  /** How far it is scrolled when the header is collapsed. */
  range: SharedValue<number>;
  onOpen: () => void;
  collapsedHero: ReactNode;
  expandedCaption: ReactNode;
  tiles?: ReactNode;
  /** From the block's lower edge to what stands on it, above the tiles if there are any. */
  lowerInset: number;
  collapsedFill: ThemeColorName;
  onSetMainPhoto?: (uri: string) => void;
  onDeletePhoto?: (uri: string) => void;
}

type Place = Pick<PhotoBlockProps, 'y' | 'range'>;

/** Between these shares of the way to the collapsed place something comes, or goes. */
const useFade = ({ y, range }: Place, shares: [number, number], opacities: [number, number]) =>
  useAnimatedStyle(() => ({
    opacity: interpolate(shutAt(y.get(), range.get()), shares, opacities, Extrapolation.CLAMP),
  }));

/**
 * The opacity at the first and at the second share. The type is stated because a bare `[0, 1]`
 * would be a `number[]`, which the `opacities` parameter doesn't accept.
 */
const COMES = [0, 1] as [number, number];
const GOES = [1, 0] as [number, number];

/** It changes state only when something else takes touches, and the list below has no part in that. */
const useOpenness = ({ y, range }: Place) => {
  const [openness, setOpenness] = useState(CLOSED);
  useAnimatedReaction(
    () => opennessAt(shutAt(y.get(), range.get())),
    (now, before) => {
      // `before` is null on the first run, so the state also gets the level the header starts
      // with. A React setter can't be called directly on the UI thread, hence the hop.
      if (now !== before) scheduleOnRN(setOpenness, now);
    },
  );
  return openness;
};

/** The photo, with all that lies on it: who it is when it is collapsed, and what one can do when it is open. */
export function PhotoBlock(props: PhotoBlockProps) {
  const { photoUris, geometry, y, lowerInset, tiles, collapsedFill } = props;
  const { onSetMainPhoto, onDeletePhoto } = props;
  const { blockHeight, photoWidth, inset } = geometry;
  const { color } = useTheme();
  const styles = useThemedStyles(createStyles);
  const { top } = useSafeAreaInsets();
  const [page, setPage] = useState(0);
  /** With each one the pager is a new one: the last swipe may still be moving the old one. */
  const [turnsBack, setTurnsBack] = useState(0);
  const [pagedWidth, setPagedWidth] = useState(photoWidth);
  const turnBack = () => {
    setPage(0);
    setTurnsBack((turns) => turns + 1);
  };
  // State set while rendering makes React render again before it draws the children. The new width
  // must be stored in the same step, or the condition would hold again and the renders never end.
  // The pager then starts anew at page 0 with the new width.
  if (pagedWidth !== photoWidth) {
    setPagedWidth(photoWidth);
    turnBack();
  }

  const openness = useOpenness(props);
  // The fill covers the photo between 0.2 and 0.85 of the way: at 0.525 it is half opaque.
  const fill = useFade(props, [0.2, 0.85], COMES);
  const onPhoto = useFade(props, [0, 0.4], GOES);
  // Begins at 0.45, when `onPhoto` has been at 0 since 0.4, so the caption and the collapsed text
  // are never seen together.
  const hero = useFade(props, [0.45, 0.85], COMES);
  // Pulled down past the top the photo grows: 1.09 at -60, 1.18 from -120 on. Once the page is
  // scrolled it stays at 1.
  const zoom = useAnimatedStyle(() => ({
    transform: [{ scale: interpolate(y.get(), [-120, 0], [1.18, 1], Extrapolation.CLAMP) }],
  }));

  // One of the two handlers is enough; the caption then leaves `ACTIONS_WIDTH` free on its right.
  const hasActions = !!(onSetMainPhoto ?? onDeletePhoto);
  const isOpen = openness === ACTIONS;
  const isMain = page === 0;
  // Undefined without photos, or when the list has become shorter than the page; the actions check
  // for that.
  const uri = photoUris.at(page);

  // Page 0 counts as the main photo. The star stays there to show it, and pressing it does
  // nothing. After a choice on another page the pager returns to the front.
  const makeMain = () => {
    if (isMain || !uri) return;
    onSetMainPhoto?.(uri);
    turnBack();
  };

  // Later layers lie on earlier ones: the fill hides the photo but not the hero, and the tiles are
  // above everything. Layers styled `untouched` take no touches, so that swipes reach the pager
  // beneath.
  return (
    <View style={[styles.block, { height: blockHeight, backgroundColor: color[collapsedFill] }]}>
      {inset > 0 && <MediaPicture uri={uri} surface="avatar" isBlurred style={styles.around} />}
      <Animated.View style={zoom}>
        <PhotoPager
          key={turnsBack}
          uris={photoUris}
          width={photoWidth}
          height={blockHeight}
          page={page}
          onPage={setPage}
          isLocked={openness < PAGES}
        />
      </Animated.View>
      <Animated.View
        style={[styles.layer, styles.untouched, { backgroundColor: color[collapsedFill] }, fill]}
      />
      <Animated.View style={[styles.scrim, styles.untouched, onPhoto]}>
        <LinearGradient colors={['transparent', color.scrim]} style={styles.layer} />
      </Animated.View>

      {photoUris.length > 1 && (
        <Animated.View style={[styles.dots, styles.untouched, { top: top + 56 }, onPhoto]}>
          <PageDots uris={photoUris} page={page} width={photoWidth} />
        </Animated.View>
      )}
      <Animated.View
        aria-hidden={!isOpen}
        style={[
          styles.caption,
          styles.untouched,
          {
            left: inset + 16,
            right: inset + (hasActions ? ACTIONS_WIDTH : 16),
            bottom: lowerInset,
          },
          onPhoto,
        ]}
      >
        {props.expandedCaption}
      </Animated.View>
      {hasActions && (
        <Animated.View
          aria-hidden={!isOpen}
          style={[
            styles.actions,
            { right: inset + 16, bottom: lowerInset, pointerEvents: isOpen ? 'auto' : 'none' },
            onPhoto,
          ]}
        >
          <PhotoActions
            isMain={isMain}
            disabled={!isOpen}
            onMakeMain={onSetMainPhoto && makeMain}
            onDelete={onDeletePhoto && (() => uri && onDeletePhoto(uri))}
          />
        </Animated.View>
      )}

      <Animated.View
        aria-hidden={openness !== CLOSED}
        style={[
          styles.layer,
          styles.hero,
          { paddingTop: top, paddingBottom: lowerInset },
          { pointerEvents: openness === CLOSED ? 'auto' : 'none' },
          hero,
        ]}
      >
        <Pressable accessible={false} focusable={false} onPress={props.onOpen}>
          {props.collapsedHero}
        </Pressable>
      </Animated.View>
      {tiles && <View style={styles.tiles}>{tiles}</View>}
    </View>
  );
}

interface PageDotsProps {
  uris: readonly string[];
  page: number;
  width: number;
}

function PageDots({ uris, page, width }: PageDotsProps) {
  const styles = useThemedStyles(createStyles);
  // A long history has smaller ones.
  const step = Math.min(10, (width - 32) / uris.length);
  // One dot and its margins make up one step, 0.6 and twice 0.2. With 40 photos at a width of 352
  // a step is 8, and the row takes 320, which leaves 16 on each side; up to 32 photos have the
  // full 10.
  const dot = { width: 0.6 * step, height: 0.6 * step, marginHorizontal: 0.2 * step };
  return uris.map((uri, place) => (
    <View key={uri} style={[styles.dot, dot, place === page && styles.currentDot]} />
  ));
}

interface PhotoActionsProps {
  isMain: boolean;
  disabled: boolean;
  onMakeMain?: () => void;
  onDelete?: () => void;
}

/**
 * Which buttons there are depends on the handlers given. `disabled` follows the openness, so a
 * button that is still mounted but fading can't be pressed below the `ACTIONS` level.
 */
function PhotoActions({ isMain, disabled, onMakeMain, onDelete }: PhotoActionsProps) {
  return (
    <>
      {onMakeMain && (
        <OverlayButton
          label={isMain ? 'Главное фото' : 'Сделать главным'}
          disabled={disabled}
          onPress={onMakeMain}
        >
          <Icon name="star" size={20} color={isMain ? 'gold' : 'onMediaMuted'} />
        </OverlayButton>
      )}
      {onDelete && (
        <OverlayButton label="Удалить фото" disabled={disabled} onPress={onDelete}>
          <Icon name="trash-2" size={20} color="onMedia" />
        </OverlayButton>
      )}
    </>
  );
}

/** Two buttons with the space around them. */
const ACTIONS_WIDTH = 16 + 44 + 8 + 44 + 16;

const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    block: { overflow: 'hidden' },
    layer: { position: 'absolute', top: 0, bottom: 0, left: 0, right: 0 },
    // Beside a photo that is narrower than the block. Blurred edges are pale, so they lie outside.
    around: { position: 'absolute', top: '-10%', left: '-10%', width: '120%', height: '120%' },
    untouched: { pointerEvents: 'none' },
    scrim: { position: 'absolute', left: 0, right: 0, bottom: 0, height: '55%' },
    dots: {
      position: 'absolute',
      left: 0,
      right: 0,
      flexDirection: 'row',
      justifyContent: 'center',
    },
    dot: { borderRadius: radius.full, backgroundColor: color.onMediaTrack },
    currentDot: { backgroundColor: color.onMedia },
    caption: { position: 'absolute', gap: 4 },
    actions: { position: 'absolute', flexDirection: 'row', gap: 8 },
    hero: { alignItems: 'center', justifyContent: 'flex-end' },
    tiles: { position: 'absolute', left: 0, right: 0, bottom: 16 },
  });
