import { config } from '@/lib/config';
import { asAnyRecord, asOpenRecord, asText } from '@/lib/readers';
import { warnBg } from '@/lib/warnBg';
import { toExternalUrl } from '@/messages/text/links';
import type { AppThunk } from '@/store/types';

import { unfurlActions, type PageFacts } from './slice';

const asPageFacts = asOpenRecord({
  title: asText,
  description: asText,
  image: asText,
  siteName: asText,
});

/** Null when the service found nothing to show. */
const askService = async (url: string): Promise<PageFacts | null> => {
  const response = await fetch(`${config.apiBaseUrl}/unfurl?url=${encodeURIComponent(url)}`, {
    headers: { Accept: 'application/json' },
  });
  if (!response.ok) return null;
  const body = asAnyRecord(await response.json());
  return (body?.ok === true && asPageFacts(body.preview)) || null;
};

/** Asks once for each address, whatever comes of it. The link is one as it stands in a text. */
export const fetchUnfurl =
  (link: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const url = toExternalUrl(link);
    if (!config.apiBaseUrl || getState().unfurl.byUrl[url]) return;
    dispatch(unfurlActions.requested(url));
    try {
      const preview = await askService(url);
      dispatch(preview ? unfurlActions.resolved({ url, preview }) : unfurlActions.failed(url));
    } catch (error) {
      warnBg('unfurl', error);
      dispatch(unfurlActions.failed(url));
    }
  };
