/** What was entered in editors that are open, or to which a way leads back. */
import { createContext } from 'react';

import { createListeners } from '@/lib/listeners';
import { untilLogout } from '@/store/sameSession';

import { selectionKey } from '../selectionKey';
import type { PaneSelection } from '../types';

/** The key of what the pane around a view shows; null in a screen. */
export const PanePlace = createContext<string | null>(null);

type Ask = (goOn: () => void) => void;

const createEditor = () => ({
  values: new Map<string, unknown>(),
  /** How many on the screen use it. */
  views: 0,
  /** Where in the pane it was opened. */
  place: null as string | null,
  /** Asks before something unsaved is left there. */
  ask: null as Ask | null,
  isSameSession: untilLogout(),
  ...createListeners(),
});
type Editor = ReturnType<typeof createEditor>;

const editors = new Map<string, Editor>();

export const editorOf = (key: string) => {
  const known = editors.get(key);
  if (known?.isSameSession()) return known;
  const editor = createEditor();
  editors.set(key, editor);
  return editor;
};

/** What the pane shows, and what a narrow window shows as a screen until there is a pane again. */
const open: Record<'pane' | 'parked', PaneSelection | null> = { pane: null, parked: null };

/** Says at once what will be open. Nothing is forgotten before `forgetLeftEditors`. */
export const noteOpen = (where: keyof typeof open, selection: PaneSelection | null) => {
  open[where] = selection;
};

/** Whether the place is shown, or a way back leads there. */
const leadsTo = (selection: PaneSelection | null | undefined, place: string): boolean =>
  !!selection && (selectionKey(selection) === place || leadsTo(selection.backTo, place));

export const isOpenInPane = (key: string) => {
  const place = editors.get(key)?.place;
  return !!place && leadsTo(open.pane, place);
};

const isLeft = ({ views, place }: Editor) =>
  !views && !(place && (leadsTo(open.pane, place) || leadsTo(open.parked, place)));

/** Holds the pane, also while another editor is open in front of this one; null lets it go. */
export const holdPane = (key: string, ask: Ask | null) => {
  const editor = editors.get(key);
  if (editor) editor.ask = ask;
};

/** The question of an unsaved editor to which no way would lead back from there. */
export const questionBefore = (next: PaneSelection | null) => {
  const isLosing = ({ ask, place }: Editor) =>
    ask &&
    place &&
    leadsTo(open.pane, place) &&
    ![next, open.parked].some((to) => leadsTo(to, place));
  return [...editors.values()].find(isLosing)?.ask;
};

/** The editors that wait behind what is shown, the one to come back to last first. */
export const editorsBehind = ({ backTo }: PaneSelection): PaneSelection[] => {
  if (!backTo) return [];
  const key = selectionKey(backTo);
  const isEditor = [...editors.values()].some(({ place }) => place === key);
  return [...editorsBehind(backTo), ...(isEditor ? [backTo] : [])];
};

export const forgetLeftEditors = () => {
  for (const [key, editor] of editors) if (isLeft(editor)) editors.delete(key);
};

/** For as long as a view of the editor is on the screen; returns how to end it. */
export const enterEditor = (key: string, editor: Editor, place: string | null) => {
  editors.set(key, editor);
  editor.views += 1;
  editor.place = place ?? editor.place;
  return () => {
    editor.views -= 1;
    forgetLeftEditors();
  };
};
