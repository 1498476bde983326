/*
 * Puts the attachment sheet together: header, grid or permission prompt, album list and bottom
 * bar, above a backdrop that closes it. The permission decides which body is shown and is handed
 * to the session's reading as well. Touches and sending go through the session first, and only
 * what it gives back reaches the owner's callbacks. The parts share their state through the
 * session; only the open state of the album list is kept here.
 */
import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { LimitedAccess } from '@/media/gallery/LimitedAccess';
import { PermissionView } from '@/media/gallery/PermissionView';
import { useReading, type PickingSession } from '@/media/gallery/picking';
import { galleryPermissionAction, type TileGesture } from '@/media/gallery/selection';
import type { PickedAsset } from '@/media/picked';
import { useGalleryPermission } from '@/platform/gallery/galleryPermission';
import { Pressable } from '@/platform/Pressable';
import { keepFocus } from '@/platform/typing/keepFocus';
import { useWindowSize } from '@/platform/windowSize';
import { useContentWidth } from '@/ui/layout/Screen';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { AlbumList } from './AlbumList';
import { AssetGrid } from './AssetGrid';
import { BottomBar } from './BottomBar';
import { gridIn } from './geometry';
import { SheetHeader } from './SheetHeader';

/**
 * In a window 800 high the sheet gets 656.
 */
const SHARE_OF_WINDOW = 0.82;
/** The system says at once what is permitted: until then nothing need be asked for. */
const PATIENCE_MS = 400;

interface SheetContentProps {
  picking: PickingSession;
  allowVideo: boolean;
  room: number;
  onClose: () => void;
  onCaptionChange: (caption: string) => void;
  onOpenCamera: () => void;
  onPick: (picked: PickedAsset[]) => void;
  onPreview?: (picked: PickedAsset[]) => void;
}

/**
 * Its owner keys it by the session's number, so a new session starts with fresh state here, such
 * as a closed album list.
 */
export function SheetContent(props: SheetContentProps) {
  const { picking, allowVideo, onClose } = props;
  const styles = useThemedStyles(createStyles);
  const window = useWindowSize();
  const [permission, ask] = useGalleryPermission();
  const [isListOpen, setListOpen] = useState(false);
  // False also while the permission is still unknown. The prompt tells the two apart: a known
  // refusal shows it at once, an unknown permission only after the wait.
  const isAllowed = permission?.granted === true;
  const galleryAction = galleryPermissionAction(permission);
  const isLate = useHasPassed(PATIENCE_MS);
  // Only the sides are handled here; the bottom inset belongs to the bottom bar, whose background
  // has to reach the edge.
  const { left, right } = useSafeAreaInsets();
  const width = useContentWidth();
  // Kept while the width stays the same, because the grid's rows and its row renderer are rebuilt
  // whenever this object changes.
  const grid = useMemo(() => gridIn(width), [width]);

  useReading(picking, permission, allowVideo);

  // The rows keep them, and what they wait for may come after another drawing.
  const { touch, openCamera, send } = useStableFunctions({
    // The session decides what a gesture means. It is told how many more may be picked and whether
    // a preview exists, and gives back an asset only when that is to be previewed; otherwise
    // nothing is left to do here.
    async touch(id: string, gesture: TileGesture) {
      const { room, onPreview } = props;
      const picked = await picking.touch(id, gesture, room, !!onPreview);
      if (picked) props.onPreview?.([picked]);
    },
    openCamera: () => props.onOpenCamera(),
    // Nothing goes to the owner when the session gives back no assets, and the sheet then stays as
    // it is.
    async send() {
      const picked = await picking.send();
      if (picked) props.onPick(picked);
    },
  });

  // The backdrop is drawn before the sheet, so it takes only the presses beside it. The album list
  // is drawn after the grid to lie over it, and needs the permission as well as its open state, so
  // it disappears if access is withdrawn.
  return (
    <View style={[styles.window, { paddingLeft: left, paddingRight: right }]}>
      <Pressable
        role="button"
        accessibilityLabel="Закрыть"
        style={StyleSheet.absoluteFill}
        onPress={onClose}
      />
      <View
        {...keepFocus}
        style={[styles.sheet, { width, height: Math.round(window.height * SHARE_OF_WINDOW) }]}
      >
        <SheetHeader
          picking={picking}
          hasAlbums={isAllowed}
          isListOpen={isListOpen}
          onToggleList={() => setListOpen(!isListOpen)}
          onClose={onClose}
        />
        <View style={styles.body}>
          <LimitedAccess permission={permission} onAsk={ask} />
          {isAllowed && (
            <AssetGrid picking={picking} grid={grid} onTouch={touch} onOpenCamera={openCamera} />
          )}
          {(permission ? !isAllowed : isLate) && (
            <PermissionView
              action={galleryAction}
              onAsk={ask}
              text="Нужен доступ к галерее"
              note={
                galleryAction === 'settings'
                  ? 'Доступ отключён — включите его в настройках приложения.'
                  : undefined
              }
            />
          )}
          {isListOpen && isAllowed && (
            <AlbumList picking={picking} onClose={() => setListOpen(false)} />
          )}
        </View>
        <BottomBar picking={picking} onCaptionChange={props.onCaptionChange} onSend={send} />
      </View>
    </View>
  );
}

/**
 * The body takes what the header and the bottom bar leave of the fixed height, so an error in the
 * bar makes the body shorter and not the sheet higher.
 */
const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    window: { flex: 1, alignItems: 'center', justifyContent: 'flex-end' },
    sheet: {
      overflow: 'hidden',
      borderTopLeftRadius: radius.pill,
      borderTopRightRadius: radius.pill,
      backgroundColor: color.surface,
    },
    body: { flex: 1 },
  });
