import { useEffect, useState } from 'react';

import { getInviteConfig } from '@/session/invitations/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';

/** Whether there are invitations here; asked with every new connection until the server has said so. */
export const useInvitesEnabled = () => {
  const isConnected = useAppSelector(selectIsConnected);
  const [isEnabled, setEnabled] = useState(false);
  const isDue = isConnected && !isEnabled;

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
