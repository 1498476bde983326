import { useEffect, useLayoutEffect } from 'react';

import { config } from '@/lib/config';
import { CameraCapture } from '@/media/camera/CameraCapture';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { whenIdle } from '@/platform/whenIdle';
import { FrostedButton } from '@/ui/controls';
import { FullWindow } from '@/ui/window/FullWindow';

import { MediaPreview } from './MediaPreview';
import { AttachSheet } from './sheet/AttachSheet';
import { useAttaching, type AttachingProps } from './useAttaching';

interface AttachButtonProps extends AttachingProps {
  allowVideo: boolean;
  /** A photo that was just picked is looked at, large; it waits with the others that are staged. */
  onPreviewing: (isPreviewing: boolean) => void;
}

/**
 * Opens the gallery, and from there a closer look or the camera; one of them at a time. Give it its
 * `mediaKey` as the React key, too: what is open belongs to that.
 */
export function AttachButton({ allowVideo, onPreviewing, ...props }: AttachButtonProps) {
  const { mediaKey, isEditing } = props;
  const attaching = useAttaching(props);
  const { opened, room, takeCaption } = attaching;
  const close = () => void attaching.close();
  const isPreviewing = opened?.what === 'preview';
  useLayoutEffect(() => {
    if (!isPreviewing) return undefined;
    onPreviewing(true);
    return () => onPreviewing(false);
  }, [isPreviewing, onPreviewing]);
  // The phone runs a module when it is first asked for: better now than under the finger.
  useEffect(() => whenIdle(() => void AttachSheet), []);

  const openSheet = () => {
    if (!room) return;
    dismissKeyboard();
    attaching.openSheet();
  };

  return (
    <>
      <FrostedButton
        name="paperclip"
        size={40}
        iconSize={20}
        accessibilityLabel="Вложение"
        onPress={openSheet}
      />
      {opened !== undefined && (
        <AttachSheet
          visible={opened?.what === 'sheet'}
          isBack={!!opened?.isBack}
          allowVideo={allowVideo}
          room={room}
          initialCaption={opened?.caption}
          onCaptionChange={takeCaption}
          onClose={close}
          onOpenCamera={attaching.openCamera}
          onPick={attaching.attach}
          onPreview={isEditing ? undefined : attaching.preview}
        />
      )}
      {opened?.what === 'camera' && (
        <FullWindow isOpen label="Камера" motion="slide" isDark onBack={close}>
          <CameraCapture
            visible
            allowVideo={allowVideo}
            maxVideoMs={config.maxCameraVideoDurationMs}
            onCapture={attaching.capture}
            onClose={close}
          />
        </FullWindow>
      )}
      {isPreviewing && (
        <MediaPreview
          mediaKey={mediaKey}
          clientKey={opened.clientKeys[0]}
          initialCaption={opened.caption}
          onCaptionChange={takeCaption}
          onCancel={attaching.cancelPreview}
          onLeave={close}
          onSend={attaching.sendPreview}
        />
      )}
    </>
  );
}
