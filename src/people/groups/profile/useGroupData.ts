import { useEffect, useState } from 'react';

import { loadMutedChats } from '@/chats/member/requests';
import { getProfilePhotos, type ProfilePhoto } from '@/people/profileRequests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { loadRoomRoles } from '../requests';

/** Loads with each connection what the store should know of a group. Gives its earlier photos. */
export const useGroupData = (roomId: number) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const [photos, setPhotos] = useState<ProfilePhoto[] | null>(null);
  useEffect(() => {
    if (!isConnected || !(roomId > 0)) return undefined;
    void dispatch(loadRoomRoles(roomId));
    void dispatch(loadMutedChats());
    let isWanted = true;
    void dispatch(getProfilePhotos({ targetType: 'room', id: roomId })).then((history) => {
      if (isWanted) setPhotos(history ?? null);
    });
    return () => {
      isWanted = false;
      setPhotos(null);
    };
  }, [dispatch, isConnected, roomId]);
  return photos;
};
