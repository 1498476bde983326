/** Moves what is open between the right pane of the wide layout and a screen of its own. */
import { routeHref, routeSelection, selectionRoute } from '@/navigation/routes';
import type { Address, PaneSelection } from '@/navigation/types';

export interface Memory {
  wasExpanded: boolean;
  /** Moved out of the pane, to return there when the window widens again. */
  parked: PaneSelection | null;
  /** The parked thing's screen has been on top; another one there means that the user has left it. */
  wasShown: boolean;
}

export interface Situation {
  expanded: boolean;
  url: string;
  /** What the pane shows, or would show if there were one. */
  selected: PaneSelection | null;
  /** Nothing covers the tabs. */
  areTabsOnTop: boolean;
}

type Move = { to: 'screen'; address: Address } | { to: 'pane'; selection: PaneSelection };

const isShown = (selection: PaneSelection, url: string) => {
  const address = selectionRoute(selection);
  return address !== undefined && routeHref(address) === url;
};

const parkedAfter = ({ parked, wasShown }: Memory, url: string) => {
  if (!parked) return { parked, wasShown };
  if (isShown(parked, url)) return { parked, wasShown: true };
  return wasShown ? { parked: null, wasShown: false } : { parked, wasShown };
};

export const followLayout = (
  memory: Memory,
  { expanded, url, selected, areTabsOnTop }: Situation,
): { memory: Memory; move?: Move } => {
  const { parked, wasShown } = parkedAfter(memory, url);
  if (expanded) {
    const selection = memory.wasExpanded ? null : (parked ?? routeSelection(url));
    return {
      memory: { wasExpanded: true, parked: null, wasShown: false },
      move: selection ? { to: 'pane', selection } : undefined,
    };
  }

  // What covers the tabs stays on top; the selection follows when the user comes back to them.
  const address = selected && areTabsOnTop ? selectionRoute(selected) : undefined;
  return address
    ? {
        memory: { wasExpanded: false, parked: selected, wasShown: false },
        move: { to: 'screen', address },
      }
    : { memory: { wasExpanded: false, parked, wasShown } };
};
