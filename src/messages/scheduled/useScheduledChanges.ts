import { useState } from 'react';

import { useAppDispatch } from '@/store/hooks';
import type { AppThunk } from '@/store/types';
import { useKeyboardSafeSheet } from '@/ui/sheet';

import { cancelScheduledMessage, type ScheduleResult, updateScheduledMessage } from './requests';
import { scheduleErrorText } from './rules';
import type { ScheduledChanges } from './slice';

/** One change at a time; tells when it didn't work. */
export const useScheduledChanges = () => {
  const dispatch = useAppDispatch();
  const show = useKeyboardSafeSheet();
  const [isBusy, setIsBusy] = useState(false);

  const run = async (change: AppThunk<Promise<ScheduleResult>>) => {
    setIsBusy(true);
    const result = await dispatch(change);
    setIsBusy(false);
    return result.ok ? null : result.error;
  };
  const tell = (error: string | null, onRead?: () => void) => {
    if (!error) return;
    show('Не получилось', scheduleErrorText(error), undefined, undefined, undefined, onRead);
  };
  return {
    isBusy,
    /** `onFailure` follows once the user has read of it: with an editor, the keyboard would open. */
    change: async (id: number, changes: ScheduledChanges, onFailure: () => void) =>
      tell(await run(updateScheduledMessage(id, changes)), onFailure),
    cancel: async (id: number) => {
      const error = await run(cancelScheduledMessage(id));
      // It has been sent, so it leaves the list all the same.
      if (error !== 'SCHEDULE_NOT_FOUND') tell(error);
    },
  };
};
