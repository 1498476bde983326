import { useIsFocused, useNavigation, usePathname } from 'expo-router';
import { usePreventRemove } from 'expo-router/react-navigation';
import { use, useEffect, useEffectEvent } from 'react';

import { holdBrowserBack } from '@/platform/browserBack';
import { useAppSelector } from '@/store/hooks';

import { holdPane, isOpenInPane, PanePlace } from './keptEditors';

export interface DirtyBackGuardProps {
  /** The key under which the editor keeps what was entered (`useKept`). */
  editor: string;
  dirty: boolean;
  /** Is given the way to go on after all. */
  onBlocked: (goOn: () => void) => void;
}

/**
 * Holds whoever is about to leave an editor with something unsaved: by the header, the system, a swipe, the
 * browser, or by choosing something else for the pane. Never somebody who was signed out.
 */
export function DirtyBackGuard({ editor, dirty, onBlocked }: DirtyBackGuardProps) {
  const navigation = useNavigation();
  const isSignedIn = useAppSelector(({ auth }) => auth.phase === 'authenticated');
  const place = use(PanePlace);
  const isHeld = dirty && isSignedIn;

  usePreventRemove(isHeld && place === null, ({ data: { action } }) => {
    const goOn = () => navigation.dispatch(action);
    // The tablet was turned: the editor goes on in the pane.
    if (isOpenInPane(editor)) goOn();
    else onBlocked(goOn);
  });

  const ask = useEffectEvent(onBlocked);
  useEffect(() => {
    if (place !== null) holdPane(editor, isHeld ? (goOn) => ask(goOn) : null);
  }, [editor, isHeld, place]);

  const path = usePathname();
  const isOnTop = useIsFocused();
  const isScreenHeld = isHeld && place === null && isOnTop;
  useEffect(
    () => (isScreenHeld ? holdBrowserBack(path, (goOn) => ask(goOn)) : undefined),
    [isScreenHeld, path],
  );
  return null;
}
