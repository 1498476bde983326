import { useAppSelector } from '@/store/hooks';
import { formatLastSeen } from '@/ui/format/time';

/** When somebody was last seen. Null where that isn't known, nothing on the own profile. */
export const usePresenceLine = (userId: number, isOwn: boolean) => {
  const isOnline = useAppSelector(({ presence }) => presence.online.get(userId));
  const lastSeen = useAppSelector(({ presence }) => presence.lastSeen.get(userId));
  if (isOwn) return undefined;
  return isOnline ? 'в сети' : formatLastSeen(lastSeen) || null;
};
