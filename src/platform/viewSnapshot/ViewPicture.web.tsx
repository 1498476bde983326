import { useEffectEvent, useLayoutEffect, useRef } from 'react';

import { copyElement } from './copyElement';
import type { ViewPictureProps } from './ViewPicture';

/** A browser needs no picture: a copy of the elements is there at once, and as sharp as they are. */
export function ViewPicture({ view, width, height, onShown }: ViewPictureProps) {
  const place = useRef<HTMLDivElement>(null);
  const report = useEffectEvent(onShown);

  useLayoutEffect(() => {
    place.current?.replaceChildren(copyElement(view as unknown as HTMLElement, width, height));
    report();
  }, [view, width, height]);

  return <div ref={place} aria-hidden inert style={{ width, height }} />;
}
