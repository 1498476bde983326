import { botEditorRoute } from '@/bots/botEditorRoute';
import type { ChatType, ChatRef } from '@/store/chatKey';

import type { Address, EditorTarget, PaneSelection, SettingsPaneScreen } from './types';

/** The address of a screen that shows the thing with this id. */
export const idRoute = (pathname: string, id: number, more?: Record<string, string>) => ({
  pathname,
  params: { id: String(id), ...more },
});

/** One story of its author. */
export const storyRoute = (authorId: number, postId: number) => {
  const author = String(authorId);
  const params = { authors: author, start: author, post: String(postId) };
  return { pathname: '/(app)/story' as const, params };
};

const SETTINGS_ROUTES: Record<SettingsPaneScreen, string> = {
  invites: '/(app)/invites',
  bots: '/(app)/bots',
  devices: '/(app)/devices',
  recentCalls: '/(app)/recent-calls',
  editProfile: '/(app)/edit-profile',
  scheduled: '/(app)/scheduled',
  deleteAccount: '/(app)/delete-account',
};

const editorRoute = (editor: EditorTarget): Address => {
  switch (editor.screen) {
    case 'editChannel':
      return idRoute('/(app)/edit-channel/[id]', editor.channelId);
    case 'channelRoles':
      return idRoute('/(app)/channel-roles/[id]', editor.channelId);
    case 'channelImport':
      return idRoute('/(app)/channel-import/[id]', editor.channelId);
    case 'editGroup':
      return idRoute('/(app)/edit-group/[id]', editor.roomId);
    case 'addMembers':
      return idRoute('/(app)/add-members/[id]', editor.roomId);
    case 'botEditor':
      return botEditorRoute(editor.bot);
    case 'editUsername':
      return '/(app)/edit-username';
    case 'newBot':
      return '/(app)/new-bot';
  }
};

/** The screen that shows on a narrow layout what the pane shows on a wide one. */
export const selectionRoute = (selection: PaneSelection): Address => {
  switch (selection.kind) {
    case 'chat':
      return chatSurfaceRoute(selection.chatType, selection.chatId);
    case 'channel':
      return chatSurfaceRoute('channel', selection.channelId);
    case 'channelInfo':
      return idRoute('/(app)/channel-info/[id]', selection.channelId);
    case 'group':
      return idRoute('/(app)/group/[id]', selection.roomId);
    case 'user': {
      const { userId, handle } = selection;
      return idRoute('/(app)/user/[id]', userId, handle ? { handle } : undefined);
    }
    case 'botInfo':
      return idRoute('/(app)/bot-info/[id]', selection.botId);
    case 'editor':
      return editorRoute(selection.editor);
    case 'settings':
      return SETTINGS_ROUTES[selection.screen];
  }
};

/** The way back from a URL, which only chats and channels have. */
export const routeSelection = (url: string): PaneSelection | null => {
  const chat = /^\/chat\/(user|group|bot|channel|external-resource)\/(\d+)$/.exec(url);
  if (chat) return { kind: 'chat', chatType: chat[1] as ChatType, chatId: Number(chat[2]) };
  const channel = /^\/channel\/(\d+)$/.exec(url);
  return channel && { kind: 'channel', channelId: Number(channel[1]) };
};

export const isTabPath = (url: string) => ['/', '/contacts', '/calls', '/settings'].includes(url);

const withoutGroups = (path: string) => path.replace(/\/\([^)]*\)/g, '');

/** The URL that the router reports while the address is shown; the tabs' own is empty here. */
export const routeHref = (address: Address) =>
  typeof address === 'string'
    ? withoutGroups(address)
    : withoutGroups(address.pathname).replace(
        /\[([^\]]+)\]/g,
        (_, name: string) => address.params[name] ?? '',
      );

/** The screen that shows a chat; a channel has a feed of its own. */
export const chatSurfaceRoute = (type: ChatType, id: number): Address =>
  type === 'channel'
    ? { pathname: '/(app)/channel/[id]', params: { id: String(id) } }
    : { pathname: '/(app)/chat/[type]/[id]', params: { type, id: String(id) } };

/** The same for the right pane of the wide layout. */
export const chatSelection = ({ chatId, chatType }: ChatRef): PaneSelection =>
  chatType === 'channel'
    ? { kind: 'channel', channelId: chatId }
    : { kind: 'chat', chatId, chatType };
