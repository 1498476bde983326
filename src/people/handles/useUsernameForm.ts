import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { recheck } from '@/lib/recheck';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector, useAppStore } from '@/store/hooks';

import { loadMyUsername, setUsername } from './requests';
import { useHandleAvailability } from './useHandleAvailability';

/** The field for the own username: the present one stands in it until the user types. */
export const useUsernameForm = () => {
  const dispatch = useAppDispatch();
  const store = useAppStore();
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
    // It may have been saved when only the answer got lost.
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
      const code = await dispatch(setUsername(value));
      if (code === 'NETWORK') await recheck(dispatch(loadMyUsername()));
      const isSaved = code === null || store.getState().auth.handle === value;
      setSaving(false);
      const isUnchanged = latest.current === value;
      if (isUnchanged && !isSaved) setFailure(code);
      return isUnchanged && isSaved;
    },
  };
};
