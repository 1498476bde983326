import { useEffect } from 'react';

import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { loadChannelRoles } from '../requests';
import { selectChannelRoles } from '../selectors';

/** Who runs a channel: nobody until it is known, then the owner at least. Loaded with each connection. */
export const useStaff = (channelId: number, isAdmin: boolean) => {
  const dispatch = useAppDispatch();
  const mayAsk = useAppSelector(selectIsConnected) && isAdmin;
  useEffect(() => {
    if (mayAsk) void dispatch(loadChannelRoles(channelId));
  }, [dispatch, mayAsk, channelId]);
  return useAppSelector(selectChannelRoles(channelId));
};
