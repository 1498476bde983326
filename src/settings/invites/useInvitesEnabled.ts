import { useEffect, useState } from 'react';

import { getInviteConfig } from '@/session/invitations/requests';
import { selectAuth } from '@/session/selectors';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';

/** Whether there are invitations here; asked with every new connection until the server has said so. */
export const useInvitesEnabled = () => {
  const { phase } = useAppSelector(selectAuth);
  const isConnected = useAppSelector(selectIsConnected);
  const [isEnabled, setEnabled] = useState(false);
  const isDue = phase === 'authenticated' && isConnected && !isEnabled;

  useEffect(() => {
    if (!isDue) return undefined;
    let isAbandoned = false;
    void getInviteConfig().then(({ enabled }) => {
      if (!isAbandoned) setEnabled(enabled);
    });
    return () => {
      isAbandoned = true;
    };
  }, [isDue]);

  return isEnabled;
};
