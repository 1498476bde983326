import { useEffect, useEffectEvent, useRef } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { warnBg } from '@/lib/warnBg';
import { loadHistory } from '@/messages/requests';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector, useAppStore } from '@/store/hooks';

import { postJumpDecision } from '../postLinks';

interface PostJump {
  channelId: number;
  anchorPostId?: number;
  /** The newest page has come since the feed was opened. */
  isUpToDate: boolean;
  onFound: (postId: number) => void;
}

const START = { pagesLoaded: 0, lastBeforeId: null as number | null };

/** Looks for the post that the feed was opened for, page by page, once for each. */
export const usePostJump = ({ channelId, anchorPostId, isUpToDate, onFound }: PostJump) => {
  const { dispatch, getState } = useAppStore();
  const isConnected = useAppSelector(selectIsConnected);
  const progress = useRef<typeof START | null>(START);
  const found = useEffectEvent(onFound);

  useEffect(() => {
    progress.current = START;
  }, [anchorPostId]);

  useEffect(() => {
    if (!isConnected || anchorPostId === undefined) return;
    let isWanted = true;

    const decide = () => {
      const { ids, loaded } = selectLoadedChat(chatKey(channelId, 'channel'))(getState());
      const sent = ids.filter((id) => id > 0).reverse();
      const soFar = { ...(progress.current ?? START), loaded: loaded && isUpToDate };
      return postJumpDecision(anchorPostId, sent, soFar);
    };
    /** Tells whether nothing has to be tried again. */
    const search = async () => {
      while (isWanted && progress.current) {
        const decision = decide();
        if (decision.kind === 'wait') return true;
        if (decision.kind === 'load-older') {
          const { beforeId } = decision;
          if (!(await dispatch(loadHistory(channelId, 'channel', beforeId)))) return false;
          const pagesLoaded = (progress.current?.pagesLoaded ?? 0) + 1;
          if (isWanted) progress.current = { pagesLoaded, lastBeforeId: beforeId };
          continue;
        }
        progress.current = null;
        if (decision.kind === 'jump') found(anchorPostId);
        else warnBg('channelFeed.postJump', decision.reason);
      }
      return true;
    };

    const stop = keepTrying(search);
    return () => {
      isWanted = false;
      stop();
    };
  }, [dispatch, getState, channelId, anchorPostId, isConnected, isUpToDate]);
};
