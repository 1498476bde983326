import { use, useEffect, useSyncExternalStore } from 'react';

import { editorOf, enterEditor, PanePlace } from './keptEditors';

const isFunction = (value: unknown): value is (before?: unknown) => unknown =>
  typeof value === 'function';

/**
 * Like `useState`, for editors: `key` names the editor and what it edits ("botEditor:12"). One that is built
 * anew without having been left comes back as it was: after the tablet was turned, or another editor was
 * opened from one of its rows and closed again. Whoever has left it, or signed out, finds it fresh.
 */
export const useKept = <T>(key: string, name: string, initial: T | (() => T)) => {
  const place = use(PanePlace);
  const editor = editorOf(key);
  useEffect(() => enterEditor(key, editor, place), [key, editor, place]);

  const read = () => {
    const { values } = editor;
    if (!values.has(name)) values.set(name, isFunction(initial) ? initial() : initial);
    return values.get(name) as T;
  };
  const value = useSyncExternalStore(editor.subscribe, read, read);

  /** Also reaches the view that has taken the place of this one. */
  const change = (next: T | ((before: T) => T)) => {
    editor.values.set(name, isFunction(next) ? next(read()) : next);
    editor.tell();
  };
  return [value, change] as const;
};
