import { useId, useLayoutEffect, type ReactNode } from 'react';

import { openWindows } from './openWindows';
import { WindowFrame, type WindowFrameProps } from './WindowFrame';

interface FullWindowProps extends Omit<WindowFrameProps, 'id' | 'children'> {
  isOpen: boolean;
  children: ReactNode;
}

/**
 * Covers the whole screen, wherever its owner stands: the gallery, the camera, the viewer. What is inside
 * can use the store, the theme and the sheets, but knows no route. State that has to survive the window's
 * closing belongs to the owner.
 */
export function FullWindow({ isOpen, children, ...frame }: FullWindowProps) {
  const id = useId();
  useLayoutEffect(() => {
    // It may have been told only now to go in another way than it came.
    if (!isOpen) return openWindows.close(id, frame.motion);
    openWindows.draw(
      id,
      <WindowFrame {...frame} id={id}>
        {children}
      </WindowFrame>,
      frame.motion,
    );
  });
  // Before any window that comes instead is drawn.
  useLayoutEffect(() => () => openWindows.close(id, 'fade'), [id]);
  return null;
}
