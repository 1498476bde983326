import { useIsFocused } from 'expo-router';
import { useEffect, useId, useLayoutEffect, type ReactNode } from 'react';

import { dismissKeyboard } from '@/platform/typing/keyboard';

import { makeWay, useMakingWay } from '../makingWay';
import { openWindows } from './openWindows';
import { WindowFrame, type WindowFrameProps } from './WindowFrame';

interface FullWindowProps extends Omit<WindowFrameProps, 'id' | 'children'> {
  isOpen: boolean;
  /** Something else has been opened: closes the window, where `onBack` may lead to another one. */
  onLeave?: () => void;
  children: ReactNode;
}

/**
 * Covers the whole screen, wherever its owner stands: the gallery, the camera, the viewer. What is inside
 * can use the store, the theme and the sheets, but knows no route. State that has to survive the window's
 * closing belongs to the owner. It closes when its owner's screen is no longer the one below it.
 */
export function FullWindow({ isOpen, onLeave, children, ...frame }: FullWindowProps) {
  const id = useId();
  useMakingWay(() => {
    dismissKeyboard();
    openWindows.remove(id);
    (onLeave ?? frame.onBack)();
  }, isOpen);
  const isElsewhere = !useIsFocused() && isOpen;
  useEffect(() => {
    if (isElsewhere) makeWay();
  }, [isElsewhere]);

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
