import { request } from '@/lib/request';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { channelsActions } from './slice';

/** The comments of a post are a chat of their own, named by the post. */
const threadOf = (postId: number) => ({ chatId: postId, chatType: 'external-resource' }) as const;

export const loadPostCommentCounts = needed((postIds: number[]) => async (dispatch) => {
  // Posts that are still being published have no thread.
  const published = postIds.filter((id) => id > 0);
  if (!published.length) return true;
  const list = published.map(threadOf);
  const reply = await dispatch(
    load(request('getChatMessageCountMulti', { list, withoutDeleted: true }), ({ raw }) => {
      if (!Array.isArray(raw)) return [];
      const counts = published
        .map((postId, index) => [postId, raw[index]] as const)
        .filter(([, count]) => Number.isFinite(count));
      return [channelsActions.setCommentCounts(Object.fromEntries(counts))];
    }),
  );
  return !!reply?.decided;
});

/** Joins the thread, which can be opened without waiting for it. */
export const openPostComments =
  (postId: number): AppThunk<Promise<void>> =>
  async () => {
    await request('addExternalResourceById', { id: postId, join: true });
  };
