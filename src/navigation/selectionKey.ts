import { routeHref, selectionRoute } from './routes';
import type { PaneSelection } from './types';

/** A new key makes a new view in the pane; the same one keeps the view and what was entered there. */
export const selectionKey = (selection: PaneSelection) => routeHref(selectionRoute(selection));

export interface Stop {
  key: string;
  selection: PaneSelection;
}

/** All that the way back leads to, from its end up to the selection itself. The same place may come twice. */
export const wayBack = (selected: PaneSelection | null): Stop[] => {
  if (!selected) return [];
  const before = wayBack(selected.backTo ?? null);
  const place = selectionKey(selected);
  const visits = before.filter(({ selection }) => selectionKey(selection) === place).length;
  return [...before, { key: `${place} ${visits}`, selection: selected }];
};
