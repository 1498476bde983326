/** What the app's links hold: short ones (/s/…) and those with somebody's name (/u/…). */
import { asFlag, asNumber, asRecord, type Reader } from '@/lib/readers';
import { confirmed, request } from '@/lib/request';
import { idRoute, storyRoute } from '@/navigation/routes';
import type { Address } from '@/navigation/types';
import type { AppThunk } from '@/store/types';

type ShareLinkTarget =
  | { kind: 'roomInvite' }
  | { kind: 'channel'; channelId: number }
  | { kind: 'user'; userId: number }
  | ({ kind: 'post' } & PostTarget);

interface PostTarget {
  postId: number;
  channelId: number;
  authorId: number | null;
  /** A story: a post on its author's wall. */
  isWall: boolean;
}

type ResolveResult =
  | { ok: true; target: ShareLinkTarget }
  /** `unsupported` lacks what its kind needs; only a newer app understands an `unknownKind`. */
  | { ok: false; reason: 'error' | 'unknown' | 'unsupported' | 'unknownKind' };

type LandingAction =
  { do: 'open'; route: Address } | { do: 'join' | 'retryable' | 'outdated' | 'dead' };

const readers = {
  channel: asRecord({ channelId: asNumber }),
  user: asRecord({ userId: asNumber }),
  post: asRecord({
    postId: asNumber,
    channelId: asNumber,
    isWall: asFlag,
    authorId: (value: unknown) => asNumber(value) ?? null,
  }),
  roomInvite: asRecord({}),
} satisfies Record<ShareLinkTarget['kind'], Reader<object>>;

const isKnownKind = (kind: unknown): kind is ShareLinkTarget['kind'] =>
  typeof kind === 'string' && Object.hasOwn(readers, kind);

const readTarget = (fields: Readonly<Record<string, unknown>>): ResolveResult => {
  const { kind } = fields;
  if (!isKnownKind(kind)) return { ok: false, reason: kind ? 'unknownKind' : 'unsupported' };
  const details = readers[kind](fields);
  return details
    ? { ok: true, target: { kind, ...details } as ShareLinkTarget }
    : { ok: false, reason: 'unsupported' };
};

export const resolveShortCode =
  (code: string): AppThunk<Promise<ResolveResult>> =>
  async () => {
    const reply = await request('resolveShareLink', { code }, confirmed);
    if (reply.ok) return readTarget(reply.fields);
    const failed = reply.retryable || reply.errors.includes('INTERNAL');
    return { ok: false, reason: failed ? 'error' : 'unknown' };
  };

/** Null for a story whose author the server doesn't name. */
const shortCodePostRoute = ({
  postId,
  channelId,
  authorId,
  isWall,
}: PostTarget): Address | null => {
  if (!isWall) return idRoute('/(app)/channel/[id]', channelId, { post: String(postId) });
  return authorId && authorId > 0 ? storyRoute(authorId, postId) : null;
};

export const shortCodeAction = (result: ResolveResult): LandingAction => {
  if (!result.ok) {
    if (result.reason === 'error') return { do: 'retryable' };
    if (result.reason === 'unknownKind') return { do: 'outdated' };
    // What isn't a shared link may still be an invitation to a group.
    return { do: 'join' };
  }
  const { target } = result;
  switch (target.kind) {
    case 'roomInvite':
      return { do: 'join' };
    case 'channel':
      return { do: 'open', route: idRoute('/(app)/channel/[id]', target.channelId) };
    case 'user':
      return { do: 'open', route: idRoute('/(app)/user/[id]', target.userId) };
    case 'post': {
      const route = shortCodePostRoute(target);
      return route ? { do: 'open', route } : { do: 'dead' };
    }
  }
};

/** Keys have no letters that look like digits; people may type them in small letters, in two groups. */
const KEY = /^[2-9A-HJKMNP-Z]{8}$/i;

/** The account invitation key that a short link carries; null when it leads elsewhere. */
export const inviteKeyFromCode = (code: unknown) => {
  if (typeof code !== 'string') return null;
  const key = code.length === 9 ? code.replace('-', '') : code;
  return KEY.test(key) ? key.toUpperCase() : null;
};

export interface HandleLink {
  handle: string;
  /** For a bot: what it is to be started with. */
  start?: string;
  /** For a channel: the post to open at. */
  post?: string;
}

/** The path that opens the link again after sign-in. */
export const handleLinkPath = ({ handle, start, post }: HandleLink) => {
  if (!handle) return null;
  const query = Object.entries({ start, post })
    .filter(([, value]) => value)
    .map(([name, value]) => `${name}=${encodeURIComponent(value!)}`)
    .join('&');
  return `/u/${encodeURIComponent(handle)}${query && `?${query}`}`;
};
