import { useEffect, useRef, useState } from 'react';

import { pickedToAssets, type PickedAsset } from '@/media/picked';
import { releaseOwnedCopy } from '@/media/uploads/assets';
import { editCapacity, stagingRoom } from '@/media/uploads/limits';
import { removeUpload } from '@/media/uploads/removeUpload';
import { addMedia } from '@/media/uploads/thunks';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { useAppDispatch } from '@/store/hooks';
import { FrostedButton } from '@/ui/controls';
import { lazyModule, whenIdle } from '@/ui/lazyModule';

import type * as allWindows from './windows';
import type { Editor } from '../text/editor';

const windows = lazyModule<typeof allWindows>(() => import('./windows'));
const AttachSheet = windows.view('AttachSheet');
const MediaPreview = windows.view('MediaPreview');

const loadWindows = async () => {
  await windows.load();
  // On the phone its modules run when somebody asks for them: better now than under the finger.
  void windows.get()?.AttachSheet;
};

type Opened = { caption: string } & (
  { what: 'sheet' | 'camera' } | { what: 'preview'; clientKeys: string[] }
);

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
  const [opened, setOpened] = useState<Opened | null>(null);
  const latest = useRef<Opened | null>(null);
  const [wasOpened, setWasOpened] = useState(false);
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
  const isStillOpen = () => opened !== null && latest.current === opened;

  /** The text field, the sheet and the preview show one text. */
  const takeCaption = (caption: string) => {
    if (isStillOpen() && caption !== editor.get().text) editor.write(caption);
  };
  const leave = (caption: string, next: Opened | null = null) => {
    if (!isStillOpen()) return false;
    takeCaption(caption);
    open(next);
    return true;
  };

  const openSheet = () => {
    dismissKeyboard();
    void windows.load();
    setWasOpened(true);
    open({ what: 'sheet', caption: editor.get().text });
  };
  const stage = (picked: PickedAsset[]) =>
    dispatch(addMedia(mediaKey, pickedToAssets(picked), capacity)) ?? [];

  const attach = (picked: PickedAsset[], caption: string) => {
    if (!leave(caption)) return pickedToAssets(picked).forEach(releaseOwnedCopy);
    stage(picked);
    // New media of a message wait for the rest of the edit.
    if (!isEditing) onSend();
  };
  const preview = (picked: PickedAsset[], caption: string) => {
    if (!leave(caption)) return pickedToAssets(picked).forEach(releaseOwnedCopy);
    const clientKeys = stage(picked);
    if (clientKeys.length) open({ what: 'preview', caption, clientKeys });
  };
  const cancelPreview = (caption: string) => {
    if (opened?.what !== 'preview' || !leave(caption, { what: 'sheet', caption })) return;
    for (const clientKey of opened.clientKeys) dispatch(removeUpload(mediaKey, clientKey));
  };

  return (
    <>
      <FrostedButton
        name="paperclip"
        size={40}
        iconSize={20}
        accessibilityLabel="Вложение"
        onPress={() => room && openSheet()}
      />
      {wasOpened && (
        <AttachSheet
          visible={opened?.what === 'sheet'}
          allowVideo={allowVideo}
          room={room}
          initialCaption={opened?.caption}
          onClose={(caption) => void leave(caption)}
          onOpenCamera={(caption) => void leave(caption, { what: 'camera', caption })}
          onPick={attach}
          onPreview={isEditing ? undefined : preview}
        />
      )}
      {opened?.what === 'preview' && (
        <MediaPreview
          mediaKey={mediaKey}
          clientKey={opened.clientKeys[0]}
          initialCaption={opened.caption}
          onCaptionChange={takeCaption}
          onCancel={cancelPreview}
          onSend={(caption) => leave(caption) && onSend()}
        />
      )}
    </>
  );
}
