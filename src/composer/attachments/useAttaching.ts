import { useEffect, useRef, useState } from 'react';

import { pickedToAssets, type PickedAsset } from '@/media/picked';
import { editCapacity, stagingRoom } from '@/media/uploads/limits';
import { removeUpload } from '@/media/uploads/removeUpload';
import { addMedia } from '@/media/uploads/thunks';
import { useAppDispatch } from '@/store/hooks';

import type { Editor } from '../text/editor';

interface Opened {
  what: 'sheet' | 'preview' | 'camera';
  /** It begins as the text of the field, and changes it. */
  caption: string;
  /** What the preview shows. */
  clientKeys: string[];
  /** The sheet again, after a preview. */
  isBack?: boolean;
}

export interface AttachingProps {
  /** Where the media are staged. */
  mediaKey: string;
  editor: Editor;
  isEditing: boolean;
  /** How many are staged. */
  staged: number;
  /** Sends what is written and staged. */
  onSend: () => void;
}

/** What happens to photos, videos and their caption between the text field and the windows above it. */
export const useAttaching = ({ mediaKey, editor, isEditing, staged, onSend }: AttachingProps) => {
  const dispatch = useAppDispatch();
  /** Undefined until something is opened for the first time. */
  const [opened, setOpened] = useState<Opened | null>();
  const latest = useRef<Opened | null>(null);
  const caption = useRef('');
  const capacity = isEditing ? editCapacity() : undefined;
  const room = stagingRoom(staged, capacity);

  useEffect(() => {
    return () => {
      latest.current = null;
    };
  }, []);

  const open = (what: Opened['what'], { clientKeys = [], isBack }: Partial<Opened> = {}) => {
    caption.current = editor.get().text;
    latest.current = { what, clientKeys, isBack, caption: caption.current };
    setOpened(latest.current);
  };
  /** False for a second tap on the way out, and for a photo that was made ready too late. */
  const isStillOpen = () => !!opened && latest.current === opened;

  /** False when it had been closed already. */
  const close = () => {
    if (!isStillOpen()) return false;
    latest.current = null;
    setOpened(null);
    return true;
  };

  const stage = (picked: PickedAsset[]) =>
    dispatch(addMedia(mediaKey, pickedToAssets(picked), capacity)) ?? [];

  /** As it was seen last: meanwhile the draft may have been changed on another device. */
  const send = () => {
    if (editor.get().text !== caption.current) editor.write(caption.current);
    onSend();
  };

  return {
    opened,
    room,
    close,
    openSheet: () => open('sheet'),
    openCamera: () => close() && open('camera'),

    /** The text field, the sheet and the preview show one text. */
    takeCaption(typed: string) {
      if (!isStillOpen()) return;
      caption.current = typed;
      editor.write(typed);
    },

    attach(picked: PickedAsset[]) {
      if (!close()) return;
      stage(picked);
      // New media of a message wait for the rest of the edit.
      if (!isEditing) send();
    },

    /** It waits for the next message, also when the camera had to close for something else. */
    capture(picked: PickedAsset) {
      close();
      stage([picked]);
    },

    preview(picked: PickedAsset[]) {
      if (!close()) return;
      const clientKeys = stage(picked);
      if (clientKeys.length) open('preview', { clientKeys });
    },

    /** Back to where it came from. */
    cancelPreview() {
      if (!close()) return;
      open('sheet', { isBack: true });
      for (const clientKey of opened?.clientKeys ?? []) {
        dispatch(removeUpload(mediaKey, clientKey));
      }
    },

    sendPreview: () => close() && send(),
  };
};
