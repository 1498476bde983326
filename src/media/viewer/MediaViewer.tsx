import { memo, useEffect, useState } from 'react';

import { dismissKeyboard } from '@/platform/typing/keyboard';
import { FullWindow } from '@/ui/window/FullWindow';

import type { MediaItem } from '../mediaItem';
import { Viewer } from './Viewer';

export interface MediaViewerProps {
  /** Photos and videos, at least one. What is added or taken away while it is open doesn't matter. */
  items: readonly MediaItem[];
  initialIndex: number;
  onClose: () => void;
}

/** Photos and videos over the whole screen. Its owner renders it while it is open. */
export const MediaViewer = memo(function MediaViewer(props: MediaViewerProps) {
  const [{ items, initialIndex }] = useState(props);
  const { onClose } = props;
  // Whoever was writing would otherwise see it over the photo.
  useEffect(dismissKeyboard, []);

  return (
    <FullWindow isOpen label="Фото и видео" motion="fade" isDark onBack={onClose}>
      <Viewer items={items} initialIndex={initialIndex} onClose={onClose} />
    </FullWindow>
  );
});
