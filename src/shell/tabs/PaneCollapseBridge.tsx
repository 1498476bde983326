import { useIsFocused, usePathname, useRouter } from 'expo-router';
import { useEffect, useRef } from 'react';

import { editorsBehind, forgetLeftEditors, noteOpen } from '@/navigation/editors/keptEditors';
import { pushNext } from '@/navigation/openAboveTabs';
import { useChatSelection } from '@/navigation/paneSelection';
import { selectionRoute } from '@/navigation/routes';
import type { Address } from '@/navigation/types';

import { followLayout, type Memory } from './followLayout';

/** Keeps what is open on the screen when the window turns wide or narrow. */
export function PaneCollapseBridge({ expanded }: { expanded: boolean }) {
  const router = useRouter();
  const url = usePathname();
  const areTabsOnTop = useIsFocused();
  const { selected, select } = useChatSelection();
  const memory = useRef<Memory>({ wasExpanded: expanded, parked: null, wasShown: false });

  /** A browser remembers only one new screen at a time, so each waits for the one beneath. */
  const due = useRef<Address[]>([]);

  useEffect(() => {
    const screen = due.current.shift();
    if (screen) return pushNext(screen);
    const next = followLayout(memory.current, { expanded, url, selected, areTabsOnTop });
    memory.current = next.memory;
    noteOpen('parked', next.memory.parked);
    if (next.move?.to === 'screen') {
      const behind = selected ? editorsBehind(selected) : [];
      const addresses = behind.flatMap((selection) => selectionRoute(selection) ?? []);
      // The first one opens when the pane is empty: the way that led here has to be finished, too.
      due.current = [...addresses, next.move.address];
      select(null);
    } else if (next.move) {
      select(next.move.selection);
      if (!areTabsOnTop) router.dismissAll();
    }
    forgetLeftEditors();
  }, [router, expanded, url, selected, select, areTabsOnTop]);

  useEffect(() => () => noteOpen('parked', null), []);

  return null;
}
