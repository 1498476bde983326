import type { ChatType } from '@/store/chatKey';

import type { Address } from './types';

/** The screen that shows a chat; a channel has a feed of its own. */
export const chatSurfaceRoute = (type: ChatType, id: number): Address =>
  type === 'channel'
    ? { pathname: '/(app)/channel/[id]', params: { id: String(id) } }
    : { pathname: '/(app)/chat/[type]/[id]', params: { type, id: String(id) } };
