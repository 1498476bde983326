import { loadMutedChats } from '@/chats/member/requests';
import { useProfilePhotos } from '@/people/photos/useProfilePhotos';
import { useAppDispatch } from '@/store/hooks';

import { loadRoomRoles } from '../requests';
import { useGroupLoading } from '../useGroupLoading';

/** Loads what the store should know of a group. Gives its earlier photos. */
export const useGroupData = (roomId: number) => {
  const dispatch = useAppDispatch();
  useGroupLoading(roomId, async () => {
    void dispatch(loadMutedChats());
    void dispatch(loadRoomRoles(roomId));
    return true;
  });
  return useProfilePhotos({ targetType: 'room', id: roomId });
};
