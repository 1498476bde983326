import { useEffect, useState } from 'react';

import { createPicking } from '@/media/gallery/picking';
import type { PickedAsset } from '@/media/picked';
import { FullWindow } from '@/ui/window/FullWindow';

import { SheetContent } from './SheetContent';

interface AttachSheetProps {
  visible: boolean;
  /** From the preview: it is as it was left. */
  isBack: boolean;
  allowVideo: boolean;
  /** How many more photos and videos may be picked. */
  room: number;
  /** What the caption begins with each time that the sheet is shown. */
  initialCaption?: string;
  /** With each key, so that whatever leads away from the sheet finds the caption with its owner. */
  onCaptionChange: (caption: string) => void;
  onClose: () => void;
  onOpenCamera: () => void;
  onPick: (picked: PickedAsset[]) => void;
  /** Without it a tap picks the photo, where it would otherwise show it. */
  onPreview?: (picked: PickedAsset[]) => void;
}

/** The phone's gallery, from which photos and videos are attached. Its owner closes it. */
export function AttachSheet(props: AttachSheetProps) {
  const { visible, isBack, allowVideo, onClose, onOpenCamera, onPreview } = props;
  const { initialCaption = '' } = props;
  const [wasVisible, setWasVisible] = useState(visible);
  const [picking, setPicking] = useState(() => createPicking(initialCaption, allowVideo));
  if (visible !== wasVisible) {
    setWasVisible(visible);
    const left = isBack ? picking.left() : undefined;
    if (visible) setPicking(createPicking(initialCaption, allowVideo, left));
  }
  useEffect(() => (visible ? () => picking.end() : undefined), [visible, picking]);

  /** The camera and the preview take its place at once, and it takes theirs. */
  const [isHandingOver, setHandingOver] = useState(false);
  const handOver =
    <Args extends unknown[]>(to: (...args: Args) => void) =>
    (...args: Args) => {
      setHandingOver(true);
      to(...args);
    };
  const close = () => {
    setHandingOver(false);
    onClose();
  };

  return (
    <FullWindow
      isOpen={visible}
      isSheet
      label="Вложение"
      motion={isHandingOver ? 'none' : 'slide'}
      onBack={close}
    >
      <SheetContent
        {...props}
        key={picking.number}
        picking={picking}
        onClose={close}
        onOpenCamera={handOver(onOpenCamera)}
        onPreview={onPreview && handOver(onPreview)}
        onPick={(picked) => {
          setHandingOver(false);
          props.onPick(picked);
        }}
      />
    </FullWindow>
  );
}
