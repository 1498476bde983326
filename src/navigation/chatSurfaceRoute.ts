import type { ChatRef, ChatType } from '@/store/chatKey';

import type { Address, PaneSelection } from './types';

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
