import { useIsFocused, useNavigation, usePathname } from 'expo-router';
import { usePreventRemove } from 'expo-router/react-navigation';
import { use, useEffect, useEffectEvent } from 'react';

import { holdBrowserBack } from '@/platform/browserBack';
import { useAppSelector } from '@/store/hooks';
import { useIsThere } from '@/ui/useIsThere';

import { holdPane, PanePlace } from './unsavedInPane';

interface DirtyBackGuardProps {
  dirty: boolean;
  /** Is given the way to go on after all. */
  onBlocked: (goOn: () => void) => void;
}

/**
 * Holds whoever is about to leave an editor with something unsaved: by the header, the system, a swipe, the
 * browser, or by choosing something else for the pane. Never somebody who was signed out.
 */
export function DirtyBackGuard({ dirty, onBlocked }: DirtyBackGuardProps) {
  const navigation = useNavigation();
  const isSignedIn = useAppSelector(({ auth }) => auth.phase === 'authenticated');
  const place = use(PanePlace);
  const isHeld = dirty && isSignedIn;

  const isThere = useIsThere();
  /** The screen may be gone before the answer: then the way from there leads elsewhere. */
  const askHere = (goOn: () => void) => onBlocked(() => isThere.current && goOn());

  usePreventRemove(isHeld && place === null, ({ data: { action } }) =>
    askHere(() => navigation.dispatch(action)),
  );

  const ask = useEffectEvent(onBlocked);
  const askOnScreen = useEffectEvent(askHere);
  useEffect(
    () => (isHeld && place !== null ? holdPane(place, (goOn) => ask(goOn)) : undefined),
    [isHeld, place],
  );

  const path = usePathname();
  const isOnTop = useIsFocused();
  const isScreenHeld = isHeld && place === null && isOnTop;
  useEffect(
    () => (isScreenHeld ? holdBrowserBack(path, (goOn) => askOnScreen(goOn)) : undefined),
    [isScreenHeld, path],
  );
  return null;
}
