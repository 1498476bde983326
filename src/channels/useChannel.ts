import { useEffect, useState } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { askForChannelInfo, loadMyChannels } from './requests';
import { selectChannel, selectChannelInfo, selectChannelRole } from './selectors';

/** A channel as its screens need it: loaded while there is a connection, and again on every return. */
export const useChannel = (channelId: number) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const channel = useAppSelector(selectChannel(channelId));
  const info = useAppSelector(selectChannelInfo(channelId));
  const role = useAppSelector(selectChannelRole(channelId));
  const [isAnswered, setAnswered] = useState(false);

  useEffect(() => {
    if (!isConnected) return;
    // The user's own entry holds over the information, so it has to be as new.
    void dispatch(loadMyChannels());
    const stopAsking = keepTrying(async () => {
      const hasAnswered = await dispatch(askForChannelInfo(channelId));
      setAnswered(hasAnswered);
      return hasAnswered;
    });
    return () => {
      stopAsking();
      setAnswered(false);
    };
  }, [dispatch, isConnected, channelId]);

  return {
    /** The entry of the user's own list when there is one. */
    channel,
    /** What everybody gets, and only it tells of subscribers. */
    info,
    /** There is no such channel. */
    isMissing: isAnswered && !channel,
    role,
    isOwner: role === 'owner',
    /** In charge, like the owner. */
    isAdmin: role === 'owner' || role === 'admin',
    /** Known to have no role. */
    isReader: info !== undefined && role === null,
    isSubscribed: info?.isSubscribed ?? false,
  };
};

export type ChannelPlace = ReturnType<typeof useChannel>;
