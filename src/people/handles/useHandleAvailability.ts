import { useEffect, useRef, useState } from 'react';

import { useAppDispatch } from '@/store/hooks';

import { checkHandle, type HandleCheck } from './requests';
import {
  handleError,
  handleFormState,
  type HandleKind,
  type HandleStatus,
  sanitizeHandleInput,
} from './rules';

const TYPING_PAUSE_MS = 400;

const statusOf = (check: HandleCheck | null): HandleStatus => {
  if (!check) return 'unchecked';
  return check.available ? 'available' : check.reason || 'INVALID';
};

/** A field for a handle that asks the server, whenever the typing pauses, whether it is free. */
export const useHandleAvailability = (kind: HandleKind, initial: string) => {
  const dispatch = useAppDispatch();
  const [{ value, status }, setField] = useState<{ value: string; status: HandleStatus }>({
    value: initial,
    status: 'idle',
  });
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);
  const check = async (handle: string) => {
    const result = statusOf(await dispatch(checkHandle(handle, kind)));
    setField((field) => (field.value === handle ? { value: handle, status: result } : field));
  };
  const checkSoon = (handle: string) => {
    pause.current = setTimeout(() => void check(handle), TYPING_PAUSE_MS);
  };
  useEffect(() => () => clearTimeout(pause.current), []);

  const put = (next: string, nextStatus: HandleStatus) => {
    clearTimeout(pause.current);
    setField({ value: next, status: nextStatus });
  };

  return {
    value,
    status,
    ...handleFormState(value, initial, kind, status),

    onChange(text: string) {
      const next = sanitizeHandleInput(text);
      if (next === initial || handleError(next, kind)) return put(next, 'idle');
      put(next, 'checking');
      checkSoon(next);
    },

    /** Puts in a value that needs no check: the saved one, or a starting value that comes late. */
    reset: (next: string) => put(next, 'idle'),
  };
};
