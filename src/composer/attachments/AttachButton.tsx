import { useEffect } from 'react';

import { config } from '@/lib/config';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { FrostedButton } from '@/ui/controls';
import { lazyModule, whenIdle } from '@/ui/lazyModule';
import { FullWindow } from '@/ui/window/FullWindow';

import { useAttaching, type AttachingProps } from './useAttaching';
import type * as allWindows from './windows';

const windows = lazyModule<typeof allWindows>(() => import('./windows'));
const AttachSheet = windows.view('AttachSheet');
const MediaPreview = windows.view('MediaPreview');
const CameraCapture = windows.view('CameraCapture');

const loadWindows = async () => {
  await windows.load();
  // On the phone its modules run when somebody asks for them: better now than under the finger.
  void windows.get()?.AttachSheet;
};

interface AttachButtonProps extends AttachingProps {
  allowVideo: boolean;
}

/**
 * Opens the gallery, and from there a closer look or the camera; one of them at a time. Give it its
 * `mediaKey` as the React key, too: what is open belongs to that.
 */
export function AttachButton({ allowVideo, ...props }: AttachButtonProps) {
  const { mediaKey, isEditing } = props;
  const attaching = useAttaching(props);
  const { opened, room, takeCaption } = attaching;
  const close = () => void attaching.close();
  useEffect(() => whenIdle(() => void loadWindows()), []);

  const openSheet = () => {
    if (!room) return;
    dismissKeyboard();
    void windows.load();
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
      <FullWindow
        isOpen={opened?.what === 'camera'}
        label="Камера"
        motion="slide"
        isDark
        onBack={close}
      >
        <CameraCapture
          visible
          allowVideo={allowVideo}
          maxVideoMs={config.maxCameraVideoDurationMs}
          onCapture={attaching.capture}
          onClose={close}
        />
      </FullWindow>
      {opened?.what === 'preview' && (
        <MediaPreview
          mediaKey={mediaKey}
          clientKey={opened.clientKeys[0]}
          initialCaption={opened.caption}
          onCaptionChange={takeCaption}
          onCancel={attaching.cancelPreview}
          onSend={attaching.sendPreview}
        />
      )}
    </>
  );
}
