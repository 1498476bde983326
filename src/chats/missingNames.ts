import { loadBotInfo } from '@/bots/requests';
import { bufferUserHydration } from '@/people/batching';
import { type ChatKey, parseChatKey } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import type { AppStore } from '@/store/types';

import { noChats } from './orderedChats';
import { loadTimeline } from './timeline';

/** The one whom a chat's row names: the other person, or in a group the last author. */
const namePerson = (store: AppStore, key: ChatKey) => {
  const { auth, chats } = store.getState();
  const { chatId, chatType } = parseChatKey(key);
  const author = chatType === 'group' ? chats.previews.get(key)?.from : null;
  const userId = chatType === 'user' ? chatId : author;
  if (userId && userId > 0 && userId !== auth.userId) void bufferUserHydration(store, userId);
};

const loadRecords = ({ dispatch, getState }: AppStore, keys: readonly ChatKey[]) => {
  const { bots, channels, rooms } = getState().chats;
  const refs = keys.map(parseChatKey);
  for (const { chatId, chatType } of refs) {
    if (chatType === 'bot' && !bots[chatId]?.name) void dispatch(loadBotInfo(chatId));
  }
  // Only the whole list brings the others.
  const isUnknown = refs.some(
    ({ chatId, chatType }) =>
      (chatType === 'group' && !rooms[chatId]) || (chatType === 'channel' && !channels[chatId]),
  );
  if (isUnknown) void dispatch(loadTimeline());
};

/**
 * Whatever tells of a chat lists it, be it only a message: its name may have to be asked for. Follows the store
 * for the life of the app.
 */
export const attachMissingNames = (store: AppStore) => {
  let listed = noChats;
  store.subscribe(() => {
    const state = store.getState();
    const before = listed;
    // With a new connection, all are looked at again.
    listed = selectIsConnected(state) ? state.chats.items : noChats;
    if (listed === before) return;
    const changed = listed.keysChangedIn(before);
    for (const key of changed) namePerson(store, key);
    loadRecords(
      store,
      changed.filter((key) => !before.get(key)),
    );
  });
};
