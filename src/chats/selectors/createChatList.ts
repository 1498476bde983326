import { itemKey, type OrderedChats, type Run } from '@/chats/orderedChats';
import { isEqual } from '@/lib/isEqual';
import type { ChatKey } from '@/store/chatKey';
import type { RootState } from '@/store/types';

import { changedChats } from './changedChats';
import { chatRow, type ChatListRow, rowSources, type RowSources } from './chatRow';

interface Piece {
  pinned: ChatListRow[];
  others: ChatListRow[];
}

/**
 * Makes the selector of the chat list. Every new message comes through it, so only the rows of the chats
 * that changed are made anew, and only the runs that hold them are gone through.
 */
export const createChatList = () => {
  const rows = new Map<ChatKey, ChatListRow>();
  let pieces = new Map<Run, Piece>();
  let held: RowSources | undefined;
  let list: ChatListRow[] = [];

  const renewRow = (key: ChatKey, sources: RowSources) => {
    const item = sources.items.get(key);
    // Comments are read under their post.
    if (!item || item.type === 'external-resource') return rows.delete(key);
    const row = chatRow(item, sources);
    if (isEqual(rows.get(key), row)) return;
    rows.set(key, row);
    pieces.delete(sources.items.runOf(item));
  };

  const pieceOf = (run: Run) => {
    const shown = run.map((item) => rows.get(itemKey(item))).filter((row) => row !== undefined);
    return {
      pinned: shown.filter(({ pinned }) => pinned),
      others: shown.filter(({ pinned }) => !pinned),
    };
  };

  const joinPieces = (items: OrderedChats) => {
    pieces = new Map(items.mapRuns((run) => [run, pieces.get(run) ?? pieceOf(run)]));
    const inOrder = [...pieces.values()];
    return ([] as ChatListRow[]).concat(
      ...inOrder.map(({ pinned }) => pinned),
      ...inOrder.map(({ others }) => others),
    );
  };

  return (state: RootState) => {
    const sources = rowSources(state);
    const changed = changedChats(held, sources);
    if (changed.size) {
      for (const key of changed) renewRow(key, sources);
      const next = joinPieces(sources.items);
      const isSame = next.length === list.length && next.every((row, i) => row === list[i]);
      if (!isSame) list = next;
    }
    held = sources;
    return list;
  };
};
