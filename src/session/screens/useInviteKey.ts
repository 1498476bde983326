import { useEffect, useState } from 'react';

import { captureInviteFunnel } from '@/lib/clientLog';

import {
  claimInvitePrefillReport,
  onPendingInviteKey,
  peekPendingInviteKey,
} from '../invitations/pendingKey';

/** The text of a key field. A key that a link brings fills it, also while the screen is open. */
export const useInviteKey = (screen: 'entry' | 'register') => {
  const [key, setKey] = useState(() => peekPendingInviteKey() ?? '');
  useEffect(() => {
    const takeOver = () => {
      const pending = peekPendingInviteKey();
      if (pending === null) return;
      setKey(pending);
      if (claimInvitePrefillReport(screen)) captureInviteFunnel('prefill', { screen });
    };
    takeOver();
    return onPendingInviteKey(takeOver);
  }, [screen]);
  return [key, setKey] as const;
};
