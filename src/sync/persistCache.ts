/** Keeps the chat list and the newest messages on the device, so that the app has them before it connects. */
import { AppState } from 'react-native';

import { chatMemberActions } from '@/chats/member/slice';
import { chatsActions } from '@/chats/slice';
import { unreadActions } from '@/chats/unread/slice';
import { isEqual } from '@/lib/isEqual';
import { cacheStorage } from '@/lib/storage';
import { removeOrEmpty } from '@/lib/userStorage';
import { warnBg } from '@/lib/warnBg';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { usersActions } from '@/people/slice';
import type { ChatKey } from '@/store/chatKey';
import { atLogout } from '@/store/sameSession';
import type { AppStore, RootState, SessionDispatch } from '@/store/types';

import { indexKey, KEY_PREFIX, parseIndex, parseTail, tailKey } from './cache/format';
import { buildSnapshot } from './cache/snapshot';

const WRITE_INTERVAL_MS = 1500;
/** Messages from before that would be more hindrance than help. */
const TAILS_LIFE_MS = 24 * 60 * 60 * 1000;

/** From a logout until the next start: nothing of the user may come back. */
let isBlocked = false;
let timer: ReturnType<typeof setTimeout> | undefined;
/** One job at a time has the storage. */
let lastJob: Promise<void> = Promise.resolve();
let isFlushWaiting = false;
let isSwept = false;
/** What this run has written. */
const written = new Map<string, unknown>();

const enqueue = (name: string, job: () => Promise<void>) => {
  lastJob = lastJob.then(job).catch((error) => warnBg(name, error));
  return lastJob;
};

const removeAllBut = async (current: Set<string>) => {
  const keys = await cacheStorage.keys(KEY_PREFIX);
  await Promise.allSettled(keys.filter((key) => !current.has(key)).map(removeOrEmpty));
};

/** `content` is what counts as a change. */
const write = async (key: string, value: unknown, content = value) => {
  if (isBlocked || isEqual(written.get(key), content)) return;
  try {
    await cacheStorage.set(key, JSON.stringify(value));
    written.set(key, content);
  } catch (error) {
    warnBg('persistCache.write', error);
  }
};

const save = async (state: RootState) => {
  const snapshot = !isBlocked && state.chats.loaded && buildSnapshot(state, Date.now());
  if (!snapshot) return;
  const { index, tails } = snapshot;
  const { userId } = index;
  await write(indexKey(userId), index, { ...index, savedAt: 0 });
  for (const key of index.tailKeys) await write(tailKey(userId, key), tails[key]);

  if (isSwept || isBlocked) return;
  isSwept = true;
  const current = new Set([indexKey(userId), ...index.tailKeys.map((key) => tailKey(userId, key))]);
  await removeAllBut(current);
};

/** Writes what has changed. Whoever asks during a write gets one more after it. */
const flush = ({ getState }: AppStore) => {
  clearTimeout(timer);
  timer = undefined;
  if (isFlushWaiting) return;
  isFlushWaiting = true;
  void enqueue('persistCache.flush', () => {
    isFlushWaiting = false;
    return save(getState());
  });
};

/** Writes the cache for as long as the app lives. */
export const attachPersistCache = (store: AppStore) => {
  store.subscribe(() => {
    if (timer || isBlocked || store.getState().auth.userId === null) return;
    timer = setTimeout(() => flush(store), WRITE_INTERVAL_MS);
  });
  AppState.addEventListener('change', (state) => {
    if (state === 'background' || state === 'inactive') flush(store);
  });
};

const load = async (dispatch: SessionDispatch, userId: number) => {
  const index = parseIndex(await cacheStorage.get(indexKey(userId)), userId);
  if (!index || isBlocked) return;
  const { items, rooms, channels, bots, previews, users, unreadByChat, savedAt, tailKeys } = index;
  dispatch(usersActions.upsertMany(users));
  // Before the chats: they must not change their places a moment later.
  dispatch(chatMemberActions.setMutedKeys(index.mutedKeys));
  dispatch(chatMemberActions.setPinnedKeys(index.pinnedKeys));
  dispatch(chatsActions.hydrated({ items, rooms, channels, bots, previews }));
  dispatch(unreadActions.hydrated(unreadByChat));
  dispatch(unreadActions.hydratedChannels(channels));
  if (Date.now() - savedAt > TAILS_LIFE_MS) return;

  const tails: Partial<Record<ChatKey, Message[]>> = {};
  const readTail = async (key: ChatKey) => {
    const tail = parseTail(await cacheStorage.get(tailKey(userId, key)));
    if (tail) tails[key] = tail;
  };
  // One that can't be read keeps none of the others away.
  await Promise.allSettled(tailKeys.map(readTail));
  if (!isBlocked) dispatch(messagesActions.hydrated(tails));
};

/** Shows what the cache holds of the user. Never fails. */
export const hydrateFromCache = (dispatch: SessionDispatch, userId: number) => {
  isBlocked = false;
  return enqueue('hydrateFromCache', () => load(dispatch, userId));
};

/**
 * Writes nothing until the next start with a session. What was written goes with all else that
 * is kept of the user, once this has waited for a write under way.
 */
export const stopPersistCache = () => {
  isBlocked = true;
  clearTimeout(timer);
  timer = undefined;
  return enqueue('stopPersistCache', async () => written.clear());
};
atLogout('persistCache', stopPersistCache);
