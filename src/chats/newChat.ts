import { hasId, isRecord, type Reader } from '@/lib/readers';
import type { AppThunk, RootState } from '@/store/types';

import type { Room, TimelineChannel } from './types';

interface NewChat {
  id: number;
}

/** Finds it in the answer to its creation. */
export const asNewChat =
  (kind: 'room' | 'channel'): Reader<NewChat> =>
  (value) => {
    const made = isRecord(value) && value[kind];
    return hasId(made) ? { id: made.id } : undefined;
  };

const nameOf = (chat: Room | TimelineChannel) => ('title' in chat ? chat.title : chat.name);

/** Those of that name. Whoever sees one and makes another wants both. */
export const namesakes = (chats: RootState['chats'], kind: 'rooms' | 'channels', name: string) =>
  Object.values(chats[kind]).flatMap((chat) => (chat && nameOf(chat) === name ? [chat.id] : []));

/** For `make`: `findNew` compares how things stand, once `load` has brought the lists up to date, with how they stood. */
export const watchForChat =
  (
    findNew: (now: RootState, before: RootState) => NewChat | undefined,
    load: () => AppThunk<Promise<boolean>>,
  ): AppThunk<() => Promise<NewChat | null | undefined>> =>
  (dispatch, getState) => {
    const before = getState();
    return async () => {
      if (!(await dispatch(load()))) return undefined;
      const made = before.chats.loaded && findNew(getState(), before);
      return made ? { id: made.id } : null;
    };
  };
