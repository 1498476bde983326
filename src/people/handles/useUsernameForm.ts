import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { loadMyUsername, setUsername } from './requests';
import { useHandleAvailability } from './useHandleAvailability';

/** The field for the own username: the present one stands in it until the user types. */
export const useUsernameForm = () => {
  const dispatch = useAppDispatch();
  const present = useAppSelector(({ auth }) => auth.handle) ?? '';
  const { value, status, localError, canSave, onChange, reset } = useHandleAvailability(
    'user',
    present,
  );
  const [hasTyped, setHasTyped] = useState(false);
  const [isSaving, setSaving] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);

  const isConnected = useAppSelector(selectIsConnected);
  useEffect(() => {
    if (isConnected) void dispatch(loadMyUsername());
  }, [dispatch, isConnected]);

  const fillIn = useEffectEvent(() => {
    if (present && !hasTyped) reset(present);
  });
  useEffect(() => fillIn(), [present]);

  const latest = useRef(value);
  useEffect(() => {
    latest.current = value;
  }, [value]);

  // What failed may be tried again as it stands, even if it turns out to be saved already.
  const isReady = (canSave || failure !== null) && !isSaving;

  return {
    // The next connection may tell that it was saved all the same.
    entry: { value, status, localError, failure: value === present ? null : failure },
    isSaving,
    canSave: isReady,

    onChangeText(text: string) {
      setHasTyped(true);
      setFailure(null);
      onChange(text);
    },

    /** Tells whether what stands in the field is saved. */
    async save() {
      if (!isReady) return false;
      setSaving(true);
      setFailure(null);
      const { ok, code } = await dispatch(setUsername(value));
      setSaving(false);
      const isUnchanged = latest.current === value;
      if (isUnchanged && !ok) setFailure(code);
      return isUnchanged && ok;
    },
  };
};
