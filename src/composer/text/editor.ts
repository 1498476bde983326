import { useSyncExternalStore } from 'react';

import { createListeners } from '@/lib/listeners';
import type { Mention } from '@/messages/types';
import type { Selection, TextAreaHandle } from '@/platform/typing/TextArea.types';

import { adjustMentions } from '../markup/mentions';

export interface Composed {
  /** With its markup. */
  text: string;
  mentions: readonly Mention[];
  selection: Selection;
  /** Unix milliseconds. */
  changedAt: number;
}

/** What shows the text and takes the keys. */
export interface Field extends TextAreaHandle {
  /** Goes on with a field that never held the text before. */
  renew: (focus: boolean) => void;
}

const caretAfter = (text: string) => ({ start: text.length, end: text.length });

/**
 * What is being written. The field keeps the text by itself and reports it here; a key draws again only
 * those parts of the composer for which something changes.
 */
export const createEditor = ({ text = '', mentions = [] }: Partial<Composed> = {}) => {
  let composed: Composed = { text, mentions, selection: caretAfter(text), changedAt: 0 };
  let field: Field | null = null;
  const { subscribe, tell } = createListeners();

  const change = (changes: Partial<Composed>) => {
    composed = { ...composed, ...changes };
    tell();
  };

  const put = (next: string, changes: Partial<Composed>, isUndoable = false) => {
    const { selection = caretAfter(next) } = changes;
    const mentions = changes.mentions ?? adjustMentions(composed.mentions, composed.text, next);
    change({ changedAt: Date.now(), ...changes, text: next, mentions, selection });
    field?.write(next, selection, isUndoable);
  };

  return {
    get: () => composed,

    subscribe,

    attach(shown: Field | null) {
      field = shown;
    },

    focus: () => field?.focus(),

    /** From the field, which shows it already. */
    typed(next: string, selection: Selection) {
      const mentions = adjustMentions(composed.mentions, composed.text, next);
      change({ text: next, mentions, selection, changedAt: Date.now() });
    },

    /** From the field. */
    selected(selection: Selection) {
      const { start, end } = composed.selection;
      if (selection.start !== start || selection.end !== end) change({ selection });
    },

    /** From the user's tools. Mentions that aren't given follow the change. */
    edit: (next: string, changes: Partial<Composed>) => put(next, changes, true),

    /** From anybody else. */
    write: (next: string, changes: Partial<Composed> = {}) => put(next, changes),

    clear(focus: boolean) {
      change({ text: '', mentions: [], selection: caretAfter(''), changedAt: Date.now() });
      field?.renew(focus);
    },
  };
};

export type Editor = ReturnType<typeof createEditor>;

/** Draws the view again when what it selects has changed; select plain values. */
export const useComposed = <T extends string | number | boolean | null>(
  editor: Editor,
  select: (composed: Composed) => T,
) => useSyncExternalStore(editor.subscribe, () => select(editor.get()));
