import {
  createContext,
  use,
  useEffect,
  useLayoutEffect,
  useMemo,
  useState,
  type ReactNode,
} from 'react';

import { isExpandedNow, isTabletNow } from '@/ui/layout/breakpoint';

import { questionBefore } from './editors/unsavedInPane';
import { selectionKey, wayBack } from './selectionKey';
import type { PaneSelection } from './types';

type Select = (selection: PaneSelection | null) => void;

interface ChatSelection {
  selected: PaneSelection | null;
  select: Select;
  /** The screen is inside the tabs, so that a selection has a pane to show in. */
  hasProvider: boolean;
}

const ChatSelectionContext = createContext<ChatSelection>({
  selected: null,
  select: () => {},
  hasProvider: false,
});

export const useChatSelection = () => use(ChatSelectionContext);

/** What waited longer would surprise the user. */
const PANE_REQUEST_MAX_AGE_MS = 5000;

const mounted = new Set<Select>();
let parked: { run: () => void; at: number } | null = null;

export const areTabsThere = () => mounted.size > 0;

/** Runs it now, or as soon as the tabs are there; of several that wait, only the last one runs. */
export const whenTabsAreThere = (run: () => void) => {
  if (areTabsThere()) run();
  else parked = { run, at: Date.now() };
};

/** For screens outside the tabs. */
export const requestPaneSelection = (selection: PaneSelection) =>
  whenTabsAreThere(() => mounted.forEach((select) => select(selection)));

let shown: PaneSelection | null = null;

/** For those who ask outside of drawing. */
export const shownInPane = () => shown;

/**
 * What is opened from the tabs shows in the pane: beside them, or above them while a tablet stands upright. A phone
 * has one only as long as something is left there from before it was folded.
 */
export const hasPaneNow = () => isTabletNow() || shown !== null;

/** With a way back to what the pane shows. */
export const aboveShown = (selection: PaneSelection) => {
  if (!shown) return selection;
  return selectionKey(shown) === selectionKey(selection) ? shown : { ...selection, backTo: shown };
};

/**
 * For what is a place of its own. Beside the tabs it takes the place of what was open; above them it leads back
 * there, as a screen does.
 */
export const asNextPlace = (selection: PaneSelection) =>
  isExpandedNow() ? selection : aboveShown(selection);

/** The same, but not above another one of its kind: it takes that one's place. */
export const insteadOfShown = (selection: PaneSelection) => {
  const next = asNextPlace(selection);
  const { backTo } = next;
  return backTo?.kind === selection.kind ? { ...next, backTo: backTo.backTo } : next;
};

/** As the pane shows it already, or leads back to it. */
export const foundInPane = (selection: PaneSelection) =>
  wayBack(shown).findLast((stop) => selectionKey(stop.selection) === selectionKey(selection))
    ?.selection;

const runParked = () => {
  const request = parked;
  parked = null;
  if (request && Date.now() - request.at <= PANE_REQUEST_MAX_AGE_MS) request.run();
};

/** Holds what the pane shows. */
export function ChatSelectionProvider({ children }: { children: ReactNode }) {
  const [selected, setSelected] = useState<PaneSelection | null>(null);
  const [select] = useState<Select>(() => (selection: PaneSelection | null) => {
    const goOn = () => setSelected(selection);
    const ask = questionBefore(selection);
    if (!ask) return goOn();
    ask(() => {
      // Something else may have come to be lost since: a new token, say.
      const askNow = questionBefore(selection);
      if (!askNow || askNow === ask) goOn();
    });
  });

  useEffect(() => {
    mounted.add(select);
    runParked();
    return () => {
      mounted.delete(select);
    };
  }, [select]);

  useLayoutEffect(() => {
    shown = selected;
    return () => {
      shown = null;
    };
  }, [selected]);

  // Every screen in the tabs reads it.
  const value = useMemo(() => ({ selected, select, hasProvider: true }), [selected, select]);
  return <ChatSelectionContext value={value}>{children}</ChatSelectionContext>;
}
