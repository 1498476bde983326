import { useIsFocused, useNavigation, usePathname } from 'expo-router';
import { usePreventRemove } from 'expo-router/react-navigation';
import { use, useEffect, useEffectEvent, useRef } from 'react';

import { holdBrowserBack } from '@/platform/browserBack';
import { useAppSelector } from '@/store/hooks';

import { holdPane, isOpenInPane, PanePlace } from './keptEditors';

interface DirtyBackGuardProps {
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

  const isThere = useRef(false);
  useEffect(() => {
    isThere.current = true;
    return () => {
      isThere.current = false;
    };
  }, []);
  /** The tablet may have been turned before the answer: then the way from this screen leads elsewhere. */
  const askHere = (goOn: () => void) => onBlocked(() => isThere.current && goOn());

  usePreventRemove(isHeld && place === null, ({ data: { action } }) => {
    const goOn = () => navigation.dispatch(action);
    // The tablet was turned: the editor goes on in the pane.
    if (isOpenInPane(editor)) goOn();
    else askHere(goOn);
  });

  const ask = useEffectEvent(onBlocked);
  const askOnScreen = useEffectEvent(askHere);
  useEffect(() => {
    if (place !== null) holdPane(editor, isHeld ? (goOn) => ask(goOn) : null);
  }, [editor, isHeld, place]);

  const path = usePathname();
  const isOnTop = useIsFocused();
  const isScreenHeld = isHeld && place === null && isOnTop;
  useEffect(
    () => (isScreenHeld ? holdBrowserBack(path, (goOn) => askOnScreen(goOn)) : undefined),
    [isScreenHeld, path],
  );
  return null;
}
