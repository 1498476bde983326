import { useEffect, useRef, useState } from 'react';

import { config } from '@/lib/config';
import { pickedToAssets, type PickedAsset } from '@/media/picked';
import { editCapacity, stagingRoom } from '@/media/uploads/limits';
import { removeUpload } from '@/media/uploads/removeUpload';
import { addMedia } from '@/media/uploads/thunks';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { useAppDispatch } from '@/store/hooks';
import { FrostedButton } from '@/ui/controls';
import { lazyModule, whenIdle } from '@/ui/lazyModule';
import { FullWindow } from '@/ui/window/FullWindow';

import type * as allWindows from './windows';
import type { Editor } from '../text/editor';

const windows = lazyModule<typeof allWindows>(() => import('./windows'));
const AttachSheet = windows.view('AttachSheet');
const MediaPreview = windows.view('MediaPreview');
const CameraCapture = windows.view('CameraCapture');

const loadWindows = async () => {
  await windows.load();
  // On the phone its modules run when somebody asks for them: better now than under the finger.
  void windows.get()?.AttachSheet;
};

type Opened =
  | { what: 'sheet'; caption: string }
  | { what: 'preview'; caption: string; clientKeys: string[] }
  | { what: 'camera' };

interface AttachButtonProps {
  /** Where the media are staged. Give it as the React key, too: what is open belongs to it. */
  mediaKey: string;
  editor: Editor;
  isEditing: boolean;
  allowVideo: boolean;
  /** How many are staged. */
  staged: number;
  /** Sends what is written and staged. */
  onSend: () => void;
}

/** Opens the gallery, and from there a closer look or the camera; one of them at a time. */
export function AttachButton({
  mediaKey,
  editor,
  isEditing,
  allowVideo,
  staged,
  onSend,
}: AttachButtonProps) {
  const dispatch = useAppDispatch();
  /** Undefined until something is opened for the first time. */
  const [opened, setOpened] = useState<Opened | null>();
  const latest = useRef<Opened | null>(null);
  const capacity = isEditing ? editCapacity() : undefined;
  const room = stagingRoom(staged, capacity);

  useEffect(() => {
    whenIdle(() => void loadWindows());
    return () => {
      latest.current = null;
    };
  }, []);

  const open = (next: Opened | null) => {
    latest.current = next;
    setOpened(next);
  };
  /** False for a second tap on the way out, and for a photo that was made ready too late. */
  const isStillOpen = () => !!opened && latest.current === opened;

  /** False when it had been closed already. */
  const close = (next: Opened | null = null) => {
    if (!isStillOpen()) return false;
    open(next);
    return true;
  };

  const openSheet = () => {
    if (!room) return;
    dismissKeyboard();
    void windows.load();
    open({ what: 'sheet', caption: editor.get().text });
  };
  const stage = (picked: PickedAsset[]) =>
    dispatch(addMedia(mediaKey, pickedToAssets(picked), capacity)) ?? [];

  const attach = (picked: PickedAsset[]) => {
    if (!close()) return;
    stage(picked);
    // New media of a message wait for the rest of the edit.
    if (!isEditing) onSend();
  };
  const preview = (picked: PickedAsset[]) => {
    if (!close()) return;
    const clientKeys = stage(picked);
    if (clientKeys.length) open({ what: 'preview', caption: editor.get().text, clientKeys });
  };
  const cancelPreview = (clientKeys: string[]) => {
    if (!close({ what: 'sheet', caption: editor.get().text })) return;
    for (const clientKey of clientKeys) dispatch(removeUpload(mediaKey, clientKey));
  };

  /** The text field, the sheet and the preview show one text. */
  const takeCaption = (caption: string) => {
    if (isStillOpen()) editor.write(caption);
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
          initialCaption={opened?.what === 'sheet' ? opened.caption : undefined}
          onCaptionChange={takeCaption}
          onClose={() => close()}
          onOpenCamera={() => close({ what: 'camera' })}
          onPick={attach}
          onPreview={isEditing ? undefined : preview}
        />
      )}
      <FullWindow
        isOpen={opened?.what === 'camera'}
        label="Камера"
        motion="slide"
        isDark
        onBack={() => close()}
      >
        <CameraCapture
          visible
          allowVideo={allowVideo}
          maxVideoMs={config.maxCameraVideoDurationMs}
          onCapture={(picked) => isStillOpen() && stage([picked])}
          onClose={() => close()}
        />
      </FullWindow>
      {opened?.what === 'preview' && (
        <MediaPreview
          mediaKey={mediaKey}
          clientKey={opened.clientKeys[0]}
          initialCaption={opened.caption}
          onCaptionChange={takeCaption}
          onCancel={() => cancelPreview(opened.clientKeys)}
          onSend={() => close() && onSend()}
        />
      )}
    </>
  );
}
