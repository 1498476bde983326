import { router } from 'expo-router';

import { warnBg } from '@/lib/warnBg';
import { openAddress } from '@/platform/openAddress';

import { parseInternalLink } from './internalLinks';
import { openableAddress } from './links';

/** Opens a link from a text: the service's own pages in the app, others outside it. */
export const openUrl = async (address: string) => {
  try {
    const route = parseInternalLink(address);
    if (route) return router.push(route);
    const outside = openableAddress(address);
    if (outside) await openAddress(outside);
  } catch (error) {
    warnBg('openURL', error);
  }
};
