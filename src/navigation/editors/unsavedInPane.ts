/** Editors in the pane that hold something unsaved, also while another one is open in front of them. */
import { createContext } from 'react';

import { selectionKey, wayBack } from '../selectionKey';
import type { PaneSelection } from '../types';

/** The key of what the pane around a view shows; null in a screen. */
export const PanePlace = createContext<string | null>(null);

type Ask = (goOn: () => void) => void;

const questions = new Map<string, Ask>();

/** Asks before the editor there is left. Returns how to let go of it. */
export const holdPane = (place: string, ask: Ask) => {
  questions.set(place, ask);
  return () => void questions.delete(place);
};

/** The question of an editor to which no way would lead back from there. */
export const questionBefore = (next: PaneSelection | null) => {
  const kept = wayBack(next).map(({ selection }) => selectionKey(selection));
  return [...questions].find(([place]) => !kept.includes(place))?.[1];
};
