import { config } from '@/lib/config';
import { parseInternalLink } from '@/messages/text/internalLinks';

import { handleLinkPath, type HandleLink } from './links';

const START = '/';

/** In the app's own scheme there is no host, and the page follows at once. */
const withHost = (address: string) =>
  address.replace(/^(?!https?:)[a-z][a-z\d+.-]*:\/*/i, `${config.shortLinkBaseUrl}/`);

/**
 * Where an address leads that the phone hands to the app. Any page and any other app may have written it, so it opens
 * what the service's links name, and no other screen. Null stays where the user is.
 */
export const pathFromOutside = (address: string, isStart: boolean) => {
  const link = parseInternalLink(withHost(address));
  if (!link) return isStart ? START : null;
  const { code, ...named } = link.params;
  return code ? `/s/${encodeURIComponent(code)}` : handleLinkPath(named as unknown as HandleLink);
};
