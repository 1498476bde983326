import { useEffect, useEffectEvent, useState } from 'react';

import { isEqual } from '@/lib/isEqual';

const trimmed = <T>(value: T) => (typeof value === 'string' ? value.trim() : value) as T;

/** Spaces at the ends are no change. */
const typedOver = <Form extends object>(entries: Partial<Form>, saved: Form) =>
  Object.fromEntries(
    Object.entries(entries).filter(
      ([name, value]) => trimmed(value) !== trimmed(saved[name as keyof Form]),
    ),
  ) as Partial<Form>;

/**
 * What the user enters over what the server has. Whatever they haven't changed follows the server, whoever changes it
 * there. `onDone` hears when everything is saved, and nothing was entered meanwhile.
 */
export const useEntries = <Form extends object>(saved: Form, onDone = () => {}) => {
  const [{ entries, known }, setState] = useState({ entries: {} as Partial<Form>, known: saved });
  const [isSaving, setSaving] = useState(false);
  if (!isSaving && !isEqual(known, saved)) {
    setState({ entries: typedOver(entries, known), known: saved });
  }
  const changes = Object.fromEntries(
    Object.entries(typedOver(entries, saved))
      .filter(([, value]) => value !== undefined)
      .map(([name, value]) => [name, trimmed(value)]),
  ) as Partial<Form>;
  const isDirty = Object.keys(changes).length > 0;

  // Asked only once the saved values are drawn.
  const [endings, setEndings] = useState(0);
  const conclude = useEffectEvent(() => {
    if (!isDirty) onDone();
  });
  useEffect(() => {
    if (endings) conclude();
  }, [endings]);

  return {
    form: { ...saved, ...entries },
    changes,
    isDirty,
    isSaving,
    enter: (fields: Partial<Form>) =>
      setState((now) => ({ ...now, entries: { ...now.entries, ...fields } })),
    revert: () => setState((now) => ({ ...now, entries: {} })),
    finish: () => setEndings((count) => count + 1),

    /** Tells whether nothing is left of these changes. */
    async save<Outcome extends { ok: boolean }>(send: () => Promise<Outcome>) {
      setSaving(true);
      const outcome = await send();
      // What was changed back meanwhile is a change from now on.
      if (outcome.ok) setState((now) => ({ ...now, known: { ...now.known, ...changes } }));
      setSaving(false);
      return outcome;
    },
  };
};
