/** Links that open inside the app, and how they are passed on. */
import { config } from '@/lib/config';
import { asFilledText } from '@/lib/readers';
import { request } from '@/lib/request';
import { warnBg } from '@/lib/warnBg';
import { shareText } from '@/platform/shareText';
import type { AppThunk } from '@/store/types';

/** To whatever carries the handle, which comes without its "@". */
export const userLink = (handle: string) => `${config.shortLinkBaseUrl}/u/${handle}`;

const shortLink = (code: string) => `${config.shortLinkBaseUrl}/s/${code}`;

/** Into a group. */
export const inviteLink = shortLink;
/** To a new account. */
export const inviteKeyLink = shortLink;

/** For what may have no handle; "post" is a story. */
export const getShareLink =
  (kind: 'user' | 'channel' | 'post', id: number): AppThunk<Promise<string | null>> =>
  async () => {
    const { fields } = await request('getShareLink', { kind, id });
    if (fields.status !== true) return null;
    const handle = asFilledText(fields.handle);
    return handle ? userLink(handle) : (asFilledText(fields.url) ?? null);
  };

/** "shared" also when the user closes the share sheet without a choice. */
export const shareLink = async (url: string, title: string): Promise<'shared' | 'error'> => {
  try {
    await shareText(`${title}\n${url}`);
    return 'shared';
  } catch (error) {
    warnBg('shareLink', error);
    return 'error';
  }
};

export const shareGroupInvite = (code: string, title: string) => shareLink(inviteLink(code), title);
