import {
  asCount,
  asFlag,
  asId,
  asListOf,
  asOneOf,
  asOpenRecord,
  asText,
  orNull,
  type Reader,
} from '@/lib/readers';

import type { Channel, ChannelRole } from './types';

const asFields = asOpenRecord(
  {
    id: asId,
    title: asText,
    description: asText,
    avatar: asText,
    commentsAllowed: asFlag,
    stickyPostId: orNull(asId),
    role: orNull(asOneOf<ChannelRole>('owner', 'admin', 'staff')),
    handle: asText,
    isSubscribed: asFlag,
    subscriberCount: asCount,
  },
  'id',
);

const BARE = { title: '', description: '', avatar: '', stickyPostId: null, role: null };

/** What the server leaves out, or sends in another form, is empty. */
export const asChannel: Reader<Channel> = (value) => {
  const fields = asFields(value);
  return fields && { ...BARE, ...fields };
};

/** What is no list holds none. */
export const channelsIn = ({ channels }: { readonly channels?: unknown }) =>
  asListOf(asChannel)(channels) ?? [];
