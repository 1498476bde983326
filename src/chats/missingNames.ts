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

const loadBots = ({ dispatch, getState }: AppStore, keys: readonly ChatKey[]) => {
  for (const { chatId, chatType } of keys.map(parseChatKey)) {
    if (chatType === 'bot' && !getState().chats.bots[chatId]?.name)
      void dispatch(loadBotInfo(chatId));
  }
};

/** Groups and channels come with the whole list alone. */
const isUnknown = (store: AppStore, key: ChatKey) => {
  const { rooms, channels } = store.getState().chats;
  const { chatId, chatType } = parseChatKey(key);
  return (chatType === 'group' && !rooms[chatId]) || (chatType === 'channel' && !channels[chatId]);
};

/**
 * Whatever tells of a chat lists it, be it only a message: its name may have to be asked for. Follows the store
 * for the life of the app.
 */
export const attachMissingNames = (store: AppStore) => {
  let listed = noChats;
  /** Once for each connection: a chat that isn't on the server's list would come and go with every message. */
  const lookedFor = new Set<ChatKey>();
  store.subscribe(() => {
    const state = store.getState();
    const before = listed;
    // With a new connection, all are looked at again.
    listed = selectIsConnected(state) ? state.chats.items : noChats;
    if (listed === before) return;
    if (listed === noChats) lookedFor.clear();
    const changed = listed.keysChangedIn(before);
    for (const key of changed) namePerson(store, key);
    const added = changed.filter((key) => !before.get(key));
    loadBots(store, added);
    const unknown = added.filter((key) => isUnknown(store, key) && !lookedFor.has(key));
    for (const key of unknown) lookedFor.add(key);
    if (unknown.length) void store.dispatch(loadTimeline());
  });
};
