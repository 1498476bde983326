import { useEffect, useEffectEvent } from 'react';

import { keepTrying } from '@/lib/keepTrying';
import { loadHistory } from '@/messages/requests';
import { selectLoadedChat } from '@/messages/selectors';
import { chatKey } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector, useAppStore } from '@/store/hooks';

import { postJumpDecision, type PostJumpDecision } from '../postLinks';

export type JumpEnd = Extract<PostJumpDecision, { kind: 'jump' | 'give-up' }>;

interface PostJump {
  channelId: number;
  /** The post to look for, until the search has ended. */
  postId: number | null;
  /** The newest page has come since the feed was opened. */
  isUpToDate: boolean;
  onEnd: (end: JumpEnd) => void;
}

/** Loads older posts, page by page, until the wanted one is among them. */
export const usePostJump = ({ channelId, postId, isUpToDate, onEnd }: PostJump) => {
  const { dispatch, getState } = useAppStore();
  const isConnected = useAppSelector(selectIsConnected);
  const end = useEffectEvent(onEnd);

  useEffect(() => {
    if (!isConnected || postId === null) return;
    let pagesLoaded = 0;
    let lastBeforeId: number | null = null;

    const decide = () => {
      const { ids, loaded } = selectLoadedChat(chatKey(channelId, 'channel'))(getState());
      const published = ids.filter((id) => id > 0).reverse();
      const progress = { loaded: loaded && isUpToDate, pagesLoaded, lastBeforeId };
      return postJumpDecision(postId, published, progress);
    };
    let stop = () => {};
    /** Each page is tried on its own, or a server that is busy now and then would be asked more and more rarely. */
    const search = () => {
      stop = keepTrying(async (isWanted) => {
        const decision = decide();
        // The next page that makes the feed up to date begins anew.
        if (decision.kind === 'wait') return true;
        if (decision.kind !== 'load-older') {
          end(decision);
          return true;
        }
        const { beforeId } = decision;
        if (!(await dispatch(loadHistory(channelId, 'channel', beforeId)))) return false;
        pagesLoaded += 1;
        lastBeforeId = beforeId;
        if (isWanted()) search();
        return true;
      });
    };

    search();
    return () => stop();
  }, [dispatch, getState, channelId, postId, isConnected, isUpToDate]);
};
