/*
 * Shows the gallery, or a request for access to it, and passes one photo or video on to the next
 * step. A tap on a tile and a capture in the camera window both end in `handOn`, which encodes the
 * file, hands it over and replaces this screen. The permission decides what is drawn and also goes
 * to the reading of the gallery. Caption and audience from the parameters travel through
 * unchanged, so someone who replaces the media keeps them.
 */
import { useIsFocused, useNavigation, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { CameraCapture } from '@/media/camera/CameraCapture';
import { LimitedAccess } from '@/media/gallery/LimitedAccess';
import { PermissionView } from '@/media/gallery/PermissionView';
import { createPicking, useReading } from '@/media/gallery/picking';
import { galleryPermissionAction } from '@/media/gallery/selection';
import { type PickedAsset, pickedToAssets } from '@/media/picked';
import { releaseOwnedCopy } from '@/media/uploads/assets';
import { handOver } from '@/navigation/handedOver';
import { useParams } from '@/navigation/useParams';
import { useGalleryPermission } from '@/platform/gallery/galleryPermission';
import type { Permission } from '@/platform/permission';
import { Screen, useContentCap, useContentWidth } from '@/ui/layout/Screen';
import { useActionSheet } from '@/ui/sheet';
import { FullWindow } from '@/ui/window/FullWindow';

import { StoryGrid } from './StoryGrid';
import { encodeStoryMedia, type StoryDraft } from './storyMedia';
import { STORY_VIDEO_MAX_MS } from '../viewer/frames';

/** The first step towards a story: its photo or video, from the gallery or the camera. */
export function StoryGalleryScreen() {
  const width = useContentWidth();
  const cap = useContentCap();
  const isFocused = useIsFocused();
  const [permission, ask] = useGalleryPermission();
  // Also true while the permission is still undefined: the grid then appears as reading, and the
  // view for a refusal doesn't flash by.
  const isAllowed = permission?.granted !== false;
  const [isCameraOpen, setCameraOpen] = useState(false);
  const closeCamera = () => setCameraOpen(false);
  const handOn = useHandingOn();
  const { picking, pick } = useGallery(permission, handOn);

  return (
    <Screen edges={NO_EDGES} background="surface" maxWidth={null}>
      <View style={[styles.content, cap]}>
        <LimitedAccess permission={permission} onAsk={ask} />
        {isAllowed ? (
          <StoryGrid
            picking={picking}
            width={width}
            isReading={!permission}
            isCameraTaken={isCameraOpen || !isFocused}
            onPick={pick}
            onOpenCamera={() => setCameraOpen(true)}
          />
        ) : (
          <Forbidden action={galleryPermissionAction(permission)} onAsk={ask} />
        )}
      </View>
      <FullWindow isOpen={isCameraOpen} label="Камера" motion="slide" isDark onBack={closeCamera}>
        <CameraCapture
          visible
          allowVideo
          maxVideoMs={STORY_VIDEO_MAX_MS}
          onCapture={(picked) => handOn(picked)}
          onClose={closeCamera}
        />
      </FullWindow>
    </Screen>
  );
}

/** The grid goes on behind the system's bar. */
const NO_EDGES: never[] = [];

/**
 * The camera passes no duration; the gallery passes the one that its entry has.
 */
type HandOn = (picked: PickedAsset, durationMs?: number) => void;

/** The next step takes the place of this one, with what was written there before. */
const useHandingOn = (): HandOn => {
  const router = useRouter();
  const navigation = useNavigation();
  const { caption = '', audience = '' } = useParams() as StoryDraft;
  return (picked, durationMs = 0) => {
    // A file may arrive late, when the user has already moved on. Nothing will use it then, so its
    // copy is released instead of handed over.
    if (!navigation.isFocused()) return releaseOwnedCopy(picked);
    const [asset] = pickedToAssets([picked]);
    // A missing duration has become 0 above, and the field is then left out rather than encoded as
    // 0.
    const media = handOver(
      encodeStoryMedia({
        kind: picked.type,
        ...(durationMs > 0 && { durationMs }),
        asset,
      }),
    );
    router.replace({ pathname: '/(app)/new-story', params: { media, caption, audience } });
  };
};

const useGallery = (permission: Permission | undefined, handOn: HandOn) => {
  const show = useActionSheet();
  // The lazy initializer makes one session and keeps it over all renders; the effect below ends it
  // when the screen goes.
  const [picking] = useState(() => createPicking('', true));
  useReading(picking, permission, true);
  useEffect(() => () => picking.end(), [picking]);

  const pick = async (id: string) => {
    const picked = await picking.touch(id, 'tap', 0, true);
    // Read after the wait, since the touch may have changed the state.
    const { assets, error } = picking.get();
    // With neither a file nor an error, nothing happens. The duration is looked up by id, as
    // `picked` is passed on without it.
    if (picked) handOn(picked, assets.find((asset) => asset.id === id)?.durationMs);
    else if (error) {
      show(
        'Не удалось открыть файл',
        'Возможно, он ещё скачивается из iCloud. Попробуйте ещё раз.',
      );
    }
  };
  return { picking, pick };
};

interface ForbiddenProps {
  /**
   * Only 'settings' changes the wording here; `PermissionView` gets the action itself.
   */
  action: ReturnType<typeof galleryPermissionAction>;
  onAsk: () => unknown;
}

const Forbidden = ({ action, onAsk }: ForbiddenProps) => (
  <PermissionView
    action={action}
    onAsk={onAsk}
    text={
      action === 'settings'
        ? 'Доступ к фото и видео отключён — включите его в настройках приложения.'
        : 'Чтобы опубликовать историю, нужен доступ к фото и видео.'
    }
  />
);

const styles = StyleSheet.create({ content: { flex: 1 } });
