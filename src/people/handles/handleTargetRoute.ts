/*
 * Turns what a handle stands for into an address within the app, with the id as text and only
 * those extras that the screen in question gets.
 */
import type { Address } from '@/navigation/types';

import type { HandleTarget } from './requests';

/** Where a handle leads; null when the app has no screen for it. */
export const handleTargetRoute = (
  { kind, id }: HandleTarget,
  handle?: string,
  { start, post }: { start?: string; post?: string } = {},
): Address | null => {
  const params = { id: String(id) };
  // An absent or empty handle adds no key at all, rather than one without a value.
  const named = { ...params, ...(handle && { handle }) };
  switch (kind) {
    case 'user':
      return { pathname: '/(app)/user/[id]', params: named };
    case 'channel':
      return { pathname: '/(app)/channel/[id]', params: { ...params, ...(post && { post }) } };
    case 'bot':
      return {
        pathname: '/(app)/chat/[type]/[id]',
        params: { type: 'bot', ...named, ...(start && { start }) },
      };
    // Groups end up here, as they have no case above.
    default:
      return null;
  }
};
