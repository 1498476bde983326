import { chatsActions } from '@/chats/slice';
import { EMIT_TIMEOUT_MS, Messenger } from '@/lib/messenger';
import { request } from '@/lib/request';
import { withTimeout } from '@/lib/withTimeout';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk, RootState } from '@/store/types';

const MEMBERS_PER_PAGE = 100;

interface AskedPage {
  offset: number;
  settle: (hasCome: boolean) => void;
}

/**
 * The members come as events, which don't tell where in the list they stand. So of each group one page is
 * asked for at a time, and this is the one.
 */
const asked = new Map<number, AskedPage>();

/** How many members stand before the page that has just come; unknown when nobody asked for it. */
export const takePage = (roomId: number) => {
  const page = asked.get(roomId);
  page?.settle(true);
  return page?.offset;
};

/** Resolves once the page has come, or when it won't. It may be much later than the answer, or before it. */
const askForPage = async (roomId: number, offset: number) => {
  let settle: AskedPage['settle'] = () => {};
  const event = new Promise<boolean>((resolve) => (settle = resolve));
  asked.set(roomId, { offset, settle });
  const { ok, decided } = await request('groupUsers', { roomId, offset, limit: MEMBERS_PER_PAGE });
  // Over the next connection it doesn't come.
  const stopListening = Messenger.on('disconnect', () => settle(false));
  const hasCome = ok && (await withTimeout(event, EMIT_TIMEOUT_MS).catch(() => false));
  stopListening();
  asked.delete(roomId);
  return { hasCome, isRefused: !ok && decided };
};

/** By group, what has to end before the next page can be asked for. */
const turns = new Map<number, Promise<unknown>>();

const inTurn = async <Result>(roomId: number, load: () => Promise<Result>) => {
  const turn = (turns.get(roomId) ?? Promise.resolve()).then(load);
  turns.set(roomId, turn);
  const result = await turn;
  if (turns.get(roomId) === turn) turns.delete(roomId);
  return result;
};

/** Those who have joined since their page came stand behind all pages. */
const countListed = ({ chats }: RootState, roomId: number) =>
  (chats.members[roomId]?.length ?? 0) - (chats.newMembers[roomId]?.length ?? 0);

/**
 * Brings the members held up to date, page by page; a list that isn't there begins with its first one. False
 * when a page got lost.
 */
export const refreshGroupUsers =
  (roomId: number): AppThunk<Promise<boolean>> =>
  (_dispatch, getState) => {
    const stillSame = sessionMark(getState);
    return inTurn(roomId, async () => {
      let offset = 0;
      do {
        if (!stillSame()) return true;
        const { hasCome, isRefused } = await askForPage(roomId, offset);
        if (!hasCome) return isRefused;
        offset += MEMBERS_PER_PAGE;
      } while (offset < countListed(getState(), roomId));
      return true;
    });
  };

/** For a list that is opened: of a large group only the first page is loaded, however much was seen earlier. */
export const loadGroupUsers =
  (roomId: number): AppThunk<Promise<boolean>> =>
  async (dispatch) => {
    dispatch(chatsActions.laterMembersForgotten({ roomId, kept: MEMBERS_PER_PAGE }));
    return (await dispatch(refreshGroupUsers(roomId))) ?? true;
  };

/** Groups whose next page is wanted already. */
const loadingMore = new Set<number>();

/** False when the page got lost. */
export const loadMoreGroupUsers =
  (roomId: number): AppThunk<Promise<boolean>> =>
  async (_dispatch, getState) => {
    if (!getState().chats.membersHasMore[roomId] || loadingMore.has(roomId)) return true;
    const stillSame = sessionMark(getState);
    loadingMore.add(roomId);
    const isDone = await inTurn(roomId, async () => {
      let offset: number;
      do {
        offset = countListed(getState(), roomId);
        if (!stillSame()) return true;
        const { hasCome, isRefused } = await askForPage(roomId, offset);
        if (!hasCome) return isRefused;
        // Somebody left meanwhile, and the page began one too late.
      } while (countListed(getState(), roomId) < offset);
      return true;
    });
    loadingMore.delete(roomId);
    return isDone;
  };
