import { useEffect, useState } from 'react';

import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { loadChannelRoles } from '../requests';
import { selectChannelRoles } from '../selectors';

/** Who runs a channel, loaded with each connection: nobody until it is known, or when the server won't say. */
export const useStaff = (channelId: number, isAdmin: boolean) => {
  const dispatch = useAppDispatch();
  const mayAsk = useAppSelector(selectIsConnected) && isAdmin;
  const [isAsking, setAsking] = useState(true);
  useEffect(() => {
    if (mayAsk) void dispatch(loadChannelRoles(channelId)).then(() => setAsking(false));
  }, [dispatch, mayAsk, channelId]);
  return { staff: useAppSelector(selectChannelRoles(channelId)), isAsking };
};
