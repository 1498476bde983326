import { createContext, use, useCallback, useState, type ReactNode } from 'react';

import { MediaViewer } from './MediaViewer';
import type { MediaItem } from '../grid/mediaLayout';

type Open = (items: readonly MediaItem[], index: number) => void;

const OpenContext = createContext<Open>(() => {
  throw new Error('Photos need a MediaViewerHost above them');
});

/** Opens photos and videos over the whole screen, at one of them. */
export const useOpenMedia = () => use(OpenContext);

/**
 * Stands around a list of messages: the row of an open photo may go, when many new ones come or the chat is
 * loaded again.
 */
export function MediaViewerHost({ children }: { children: ReactNode }) {
  const [opened, setOpened] = useState<{ items: readonly MediaItem[]; index: number } | null>(null);
  const open = useCallback<Open>((items, index) => setOpened({ items, index }), []);
  return (
    <OpenContext value={open}>
      {children}
      {opened && (
        <MediaViewer
          items={opened.items}
          initialIndex={opened.index}
          onClose={() => setOpened(null)}
        />
      )}
    </OpenContext>
  );
}
