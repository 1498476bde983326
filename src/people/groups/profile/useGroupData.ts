import { useEffect } from 'react';

import { loadMutedChats } from '@/chats/member/requests';
import { useProfilePhotos } from '@/people/photos/useProfilePhotos';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { loadRoomRoles } from '../requests';

/** Loads with each connection what the store should know of a group. Gives its earlier photos. */
export const useGroupData = (roomId: number) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  useEffect(() => {
    if (!isConnected || !(roomId > 0)) return;
    void dispatch(loadRoomRoles(roomId));
    void dispatch(loadMutedChats());
  }, [dispatch, isConnected, roomId]);
  return useProfilePhotos({ targetType: 'room', id: roomId });
};
