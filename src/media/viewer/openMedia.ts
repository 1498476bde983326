import { createContext, use } from 'react';

import type { MediaItem } from '../mediaItem';

export type OpenMedia = (items: readonly MediaItem[], index: number) => void;

export const OpenMediaContext = createContext<OpenMedia>(() => {
  throw new Error('Photos need a MediaViewerHost above them');
});

/** Opens photos and videos over the whole screen, at one of them. */
export const useOpenMedia = () => use(OpenMediaContext);
