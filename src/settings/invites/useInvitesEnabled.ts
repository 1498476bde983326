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
    return keepTrying(async (isWanted) => {
      const { enabled, decided } = await getInviteConfig();
      if (isWanted()) setEnabled(enabled);
      return decided;
    });
  }, [isDue]);

  return isEnabled;
};
