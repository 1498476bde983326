import { useCallback, useState, type ReactNode } from 'react';

import { MediaViewer, type MediaViewerProps } from './MediaViewer';
import { OpenMediaContext, type OpenMedia } from './openMedia';

type Opened = Pick<MediaViewerProps, 'items' | 'initialIndex'>;

/**
 * Stands around a list of messages, and not in a row: that of an open photo may go, when many new ones come
 * or the chat is loaded again.
 */
export function MediaViewerHost({ children }: { children: ReactNode }) {
  const [opened, setOpened] = useState<Opened | null>(null);
  const open = useCallback<OpenMedia>(
    (items, initialIndex) => setOpened({ items, initialIndex }),
    [],
  );
  return (
    <OpenMediaContext value={open}>
      {children}
      {opened && <MediaViewer {...opened} onClose={() => setOpened(null)} />}
    </OpenMediaContext>
  );
}
