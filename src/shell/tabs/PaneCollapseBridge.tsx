import { useIsFocused, usePathname, useRouter } from 'expo-router';
import { useEffect, useRef } from 'react';

import { editorsBehind, forgetLeftEditors, noteOpen } from '@/navigation/keptEditors';
import { useChatSelection } from '@/navigation/paneSelection';
import { selectionRoute } from '@/navigation/routes';

import { followLayout, type Memory } from './followLayout';

/** Keeps what is open on the screen when the window turns wide or narrow. */
export function PaneCollapseBridge({ expanded }: { expanded: boolean }) {
  const router = useRouter();
  const url = usePathname();
  const areTabsOnTop = useIsFocused();
  const { selected, select } = useChatSelection();
  const memory = useRef<Memory>({ wasExpanded: expanded, parked: null, wasShown: false });

  useEffect(() => {
    const next = followLayout(memory.current, { expanded, url, selected, areTabsOnTop });
    memory.current = next.memory;
    noteOpen('parked', next.memory.parked);
    if (next.move?.to === 'screen') {
      const behind = selected ? editorsBehind(selected).map(selectionRoute) : [];
      select(null);
      for (const address of behind) if (address) router.push(address);
      router.navigate(next.move.address);
    } else if (next.move) {
      select(next.move.selection);
      if (!areTabsOnTop) router.dismissAll();
    }
    forgetLeftEditors();
  }, [router, expanded, url, selected, select, areTabsOnTop]);

  useEffect(() => () => noteOpen('parked', null), []);

  return null;
}
