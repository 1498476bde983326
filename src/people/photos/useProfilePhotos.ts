import { useEffect, useState } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { askForPhotos, type PhotoTarget, type ProfilePhoto } from '@/people/profile/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';

/**
 * The photo history for the carousel; null until it is known. Asked for with every new connection, and whenever the
 * photo changes.
 */
export const useProfilePhotos = ({ targetType, id }: PhotoTarget) => {
  const isConnected = useAppSelector(selectIsConnected);
  const present = useAppSelector(({ users, chats }) =>
    targetType === 'user' ? users.entities.get(id)?.avatar : chats.rooms[id]?.avatar,
  );
  const owner = `${targetType}:${id}`;
  const [known, setKnown] = useState<{ owner: string; photos: ProfilePhoto[] } | null>(null);

  useEffect(() => {
    if (!isConnected || !(id > 0)) return undefined;
    return keepTrying(async (isWanted) => {
      const { photos, decided } = await askForPhotos({ targetType, id });
      // A lost line or answer takes no photo from under the finger.
      if (photos && isWanted()) setKnown({ owner, photos });
      return decided;
    });
  }, [isConnected, targetType, id, owner, present]);

  return known?.owner === owner ? known.photos : null;
};
