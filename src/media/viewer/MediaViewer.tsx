import { FullWindow } from '@/ui/window/FullWindow';

import type { MediaItem } from '../grid/mediaLayout';

export interface MediaViewerProps {
  /** Photos and videos, at least one. What is added or taken away later doesn't matter any more. */
  items: readonly MediaItem[];
  initialIndex: number;
  onClose: () => void;
}

/** Photos and videos over the whole screen. Its owner renders it while it is open. */
export function MediaViewer({ onClose }: MediaViewerProps) {
  return (
    <FullWindow isOpen label="Фото и видео" motion="fade" isDark onBack={onClose}>
      {null}
    </FullWindow>
  );
}
