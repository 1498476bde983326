import { useEffect, useState } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { getProfilePhotos, type PhotoTarget, type ProfilePhoto } from '@/people/profile/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

/** The photo history for the carousel, asked for with every new connection; null until it is known. */
export const useProfilePhotos = ({ targetType, id }: PhotoTarget) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const owner = `${targetType}:${id}`;
  const [known, setKnown] = useState<{ owner: string; photos: ProfilePhoto[] } | null>(null);

  useEffect(() => {
    if (!isConnected || !(id > 0)) return undefined;
    let isAbandoned = false;
    const stopTrying = keepTrying(async () => {
      const photos = await dispatch(getProfilePhotos({ targetType, id }));
      // A lost line or answer takes no photo from under the finger.
      if (photos && !isAbandoned) setKnown({ owner, photos });
      return !!photos;
    });
    return () => {
      isAbandoned = true;
      stopTrying();
    };
  }, [dispatch, isConnected, targetType, id, owner]);

  return known?.owner === owner ? known.photos : null;
};
