import { chatKey } from '@/store/chatKey';

import type { EditorTarget, PaneSelection } from './types';

const editorKey = (target: EditorTarget) => {
  if ('channelId' in target) return `${target.screen}:${target.channelId}`;
  if ('roomId' in target) return `${target.screen}:${target.roomId}`;
  if ('bot' in target) return `${target.screen}:${target.bot.id}`;
  return target.screen;
};

/** A new key makes a new view in the pane; the same one keeps the view and what was entered there. */
export const selectionKey = (selection: PaneSelection) => {
  switch (selection.kind) {
    case 'channel':
    case 'channelInfo':
      return `${selection.kind}:${selection.channelId}`;
    case 'group':
      return `group:${selection.roomId}`;
    case 'user':
      return `user:${selection.userId}`;
    case 'botInfo':
      return `botInfo:${selection.botId}`;
    case 'editor':
      return `editor:${editorKey(selection.editor)}`;
    case 'settings':
      return `settings:${selection.screen}`;
    case 'chat':
      return `chat:${chatKey(selection.chatId, selection.chatType)}`;
  }
};

export interface Stop {
  key: string;
  selection: PaneSelection;
}

/** All that the way back leads to, from its end up to the selection itself. The same place may come twice. */
export const wayBack = (selected: PaneSelection | null): Stop[] => {
  if (!selected) return [];
  const before = wayBack(selected.backTo ?? null);
  const place = selectionKey(selected);
  const visits = before.filter(({ selection }) => selectionKey(selection) === place).length;
  return [...before, { key: `${place} ${visits}`, selection: selected }];
};
