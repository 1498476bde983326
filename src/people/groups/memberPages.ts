import { chatsActions } from '@/chats/slice';
import { isEqual } from '@/lib/isEqual';
import { EMIT_TIMEOUT_MS, Messenger } from '@/lib/messenger';
import { request } from '@/lib/request';
import { withTimeout } from '@/lib/withTimeout';
import { atLogout, sessionMark } from '@/store/sameSession';
import type { AppThunk, RootState } from '@/store/types';

const MEMBERS_PER_PAGE = 100;

interface AskedPage {
  offset: number;
  /** Takes how many members came with it, null when it won't come. */
  settle: (size: number | null) => void;
}

/**
 * The members come as events, which don't tell where in the list they stand. So of each group one page is
 * asked for at a time, and this is the one.
 */
const asked = new Map<number, AskedPage>();

interface Page {
  offset: number;
  userIds: readonly number[];
}

/** By group, the page that came last. Events may come twice, and its copy would pass for the next one. */
const latest = new Map<number, Page>();
atLogout('memberPages', () => latest.clear());

/** Pages that overlap may well name the same people: somebody before them has left. */
const isCopy = ({ offset, userIds }: Page, before: Page | undefined) =>
  userIds.length > 0 &&
  isEqual(userIds, before?.userIds) &&
  (offset >= before!.offset + userIds.length || offset + MEMBERS_PER_PAGE <= before!.offset);

/**
 * How many members stand before the page that has just come: unknown when nobody asked for it, null for one that
 * has come before.
 */
export const takePage = (roomId: number, userIds: readonly number[]) => {
  const page = asked.get(roomId);
  if (!page) return undefined;
  const { offset, settle } = page;
  // Only once, or nobody would ever see that a group has shrunk to its last page.
  if (isCopy({ offset, userIds }, latest.get(roomId))) {
    latest.delete(roomId);
    return null;
  }
  latest.set(roomId, { offset, userIds });
  settle(userIds.length);
  return offset;
};

/** Resolves once the page has come, or when it won't. It may be much later than the answer, or before it. */
const askForPage = async (roomId: number, offset: number) => {
  let settle: AskedPage['settle'] = () => {};
  const event = new Promise<number | null>((resolve) => (settle = resolve));
  asked.set(roomId, { offset, settle });
  const { ok, decided } = await request('groupUsers', { roomId, offset, limit: MEMBERS_PER_PAGE });
  // Over the next connection it doesn't come.
  const stopListening = Messenger.on('disconnect', () => settle(null));
  const size = ok ? await withTimeout(event, EMIT_TIMEOUT_MS).catch(() => null) : null;
  stopListening();
  asked.delete(roomId);
  return { size, isRefused: !ok && decided };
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
      let confirmed: number[] = [];
      do {
        if (!stillSame()) return true;
        const offset = confirmed.length;
        const { size, isRefused } = await askForPage(roomId, offset);
        if (size === null) return isRefused;
        const members = getState().chats.members[roomId] ?? [];
        const stillThere = new Set(members);
        confirmed = confirmed.filter((id) => stillThere.has(id));
        // Unless somebody left meanwhile, and the page began one too late.
        if (confirmed.length === offset) confirmed = members.slice(0, offset + size);
        if (!size) return true;
      } while (confirmed.length < countListed(getState(), roomId));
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
        const { size, isRefused } = await askForPage(roomId, offset);
        if (size === null) return isRefused;
        // Somebody left meanwhile, and the page began one too late.
      } while (countListed(getState(), roomId) < offset);
      return true;
    });
    loadingMore.delete(roomId);
    return isDone;
  };
