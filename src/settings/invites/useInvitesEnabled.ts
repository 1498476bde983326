import { useEffect, useState } from 'react';

import { keepTrying } from '@/lib/keepTrying';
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
    const stopTrying = keepTrying(async () => {
      const { enabled, decided } = await getInviteConfig();
      if (!isAbandoned) setEnabled(enabled);
      return decided;
    });
    return () => {
      isAbandoned = true;
      stopTrying();
    };
  }, [isDue]);

  return isEnabled;
};
