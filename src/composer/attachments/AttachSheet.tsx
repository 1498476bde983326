import type { PickedAsset } from '@/media/picked';
import { FullWindow } from '@/ui/window/FullWindow';

export interface AttachSheetProps {
  visible: boolean;
  allowVideo: boolean;
  /** How many more photos and videos may be picked. */
  room: number;
  /** What the caption begins with each time that the sheet is shown. */
  initialCaption?: string;
  /** Like everything that leads away from the sheet, it takes the caption along. */
  onClose: (caption: string) => void;
  onOpenCamera: (caption: string) => void;
  onPick: (picked: PickedAsset[], caption: string) => void;
  /** Without it a tap picks the photo, where it would otherwise show it. */
  onPreview?: (picked: PickedAsset[], caption: string) => void;
}

/** The phone's gallery, from which photos and videos are attached. Its owner closes it. */
export function AttachSheet({ visible, initialCaption = '', onClose }: AttachSheetProps) {
  return (
    <FullWindow
      isOpen={visible}
      label="Вложение"
      motion="slide"
      onBack={() => onClose(initialCaption)}
    >
      {null}
    </FullWindow>
  );
}
