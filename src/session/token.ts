import { Messenger } from '@/lib/messenger';
import { isRecord } from '@/lib/readers';
import { cacheStorage, secureStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';
import { hasOtherTabs } from '@/platform/storage/otherTabs';

const TOKEN_KEY = 'auth_jwt';
/** Marks of the tokens that their user has left behind by logging out. */
const LEFT_KEY = 'left_tokens';
const DEFAULT_SKEW_SECONDS = 30;
const RETRY_MS = 5000;

/** What a session token says about itself; only the server checks its signature. */
interface JwtClaims {
  user: number;
  role?: string;
  /** Unix seconds. */
  exp?: number;
}

type StoredSession =
  /**
   * The storage can't be read now, which says nothing about the session; with `hasToken`, only that beside the
   * keystore.
   */
  | { status: 'unavailable'; hasToken?: boolean }
  /** `hasExpired` when its user didn't log out, and may come back to what is kept on the device. */
  | { status: 'none'; hasExpired: boolean }
  | { status: 'session'; jwt: string; userId: number };

export const decodeJwt = (token: string): JwtClaims | null => {
  try {
    const payload = token.split('.')[1].replace(/-/g, '+').replace(/_/g, '/');
    const bytes = atob(payload.padEnd(Math.ceil(payload.length / 4) * 4, '='));
    const text = new TextDecoder().decode(Uint8Array.from(bytes, (byte) => byte.charCodeAt(0)));
    const claims: unknown = JSON.parse(text);
    return isRecord(claims) && typeof claims.user === 'number'
      ? (claims as unknown as JwtClaims)
      : null;
  } catch {
    return null;
  }
};

export const isExpired = (token: string, skewSeconds = DEFAULT_SKEW_SECONDS) => {
  const exp = decodeJwt(token)?.exp;
  return !exp || exp * 1000 <= Date.now() + skewSeconds * 1000;
};

/** The end of the signature tells tokens apart, and opens nothing. */
const markOf = (token: string) => token.slice(-8);

/** Of every token that this run has seen: any of them may be what the storage holds at the next start. */
const seen = new Set<string>();

const hasBeenLeft = async (jwt: string) =>
  ((await cacheStorage.get(LEFT_KEY)) ?? '').split(' ').includes(markOf(jwt));

/** Whose session the storage holds, as far as this run has put it there or found it. */
let owner: number | null = null;

export const loadSession = async (): Promise<StoredSession> => {
  let jwt: string | null = null;
  try {
    jwt = await secureStorage.get(TOKEN_KEY);
    if (!jwt) return { status: 'none', hasExpired: false };
    seen.add(markOf(jwt));
    if (await hasBeenLeft(jwt)) {
      clearToken().catch(() => undefined);
      return { status: 'none', hasExpired: false };
    }
    const claims = isExpired(jwt) ? null : decodeJwt(jwt);
    if (!claims) return { status: 'none', hasExpired: true };
    owner = claims.user;
    return { status: 'session', jwt, userId: claims.user };
  } catch (error) {
    warnBg('loadSession', error);
    return { status: 'unavailable', hasToken: !!jwt };
  }
};

/** Who signed in last, also when the token has expired since. */
export const storedUser = async () =>
  decodeJwt((await secureStorage.get(TOKEN_KEY)) ?? '')?.user ?? null;

/** Who is signed in to the browser, whichever tab that happened in; on a phone the app knows by itself. */
export const userOfTabs = async () => {
  const jwt = hasOtherTabs ? await secureStorage.get(TOKEN_KEY) : null;
  return jwt && !(await hasBeenLeft(jwt)) ? (decodeJwt(jwt)?.user ?? null) : null;
};

/** Whether another tab has seen to the storage: this user's session is gone from it, or somebody else's is there. */
export const isSettledElsewhere = async (userId: number | null) => {
  try {
    const present = await userOfTabs();
    return hasOtherTabs && present !== userId && (present ?? owner) !== null;
  } catch {
    return false;
  }
};

/** The same for the session that this tab has stored. */
export const isTakenOver = async () => owner !== null && isSettledElsewhere(owner);

let lastWrite: Promise<void> = Promise.resolve();
let writes = 0;

/**
 * Writes go one after the other, or a slow old one would overtake a newer token or a logout. One that
 * fails is repeated until another takes its place.
 */
const write = (tag: string, step: () => Promise<void>): Promise<void> => {
  const number = ++writes;
  const written = lastWrite.then(step);
  lastWrite = written.catch((error) => {
    warnBg(tag, error);
    setTimeout(() => number === writes && void write(tag, step).catch(() => {}), RETRY_MS);
  });
  return written;
};

let isLeaving = false;

/** During a logout nothing brings the token back. */
export const saveToken = async (token: string) => {
  if (isLeaving) return;
  seen.add(markOf(token));
  const save = async () => {
    if (await isTakenOver()) return;
    await secureStorage.set(TOKEN_KEY, token);
    owner = decodeJwt(token)?.user ?? null;
    // Nothing is stored any more of what was left, and the server may give out the same token again.
    if (!isLeaving) await cacheStorage.remove(LEFT_KEY);
  };
  await write('saveToken', save).catch(() => undefined);
};

/**
 * The first step of a logout: should the app end at any moment after it, the next start is signed out.
 * Either of two storages is enough for that, in case the other one fails.
 */
export const leaveToken = async () => {
  isLeaving = true;
  await Promise.any([cacheStorage.set(LEFT_KEY, [...seen].join(' ')), clearToken()]);
};

/** The next token is somebody's who signs in. */
export const tokenLeft = () => {
  isLeaving = false;
  owner = null;
};

const clearToken = () =>
  write('clearToken', async () => {
    owner = null;
    try {
      await secureStorage.remove(TOKEN_KEY);
    } catch (error) {
      warnBg('clearToken', error);
      // No text reads as no token.
      await secureStorage.set(TOKEN_KEY, '');
    }
  });

/** For every connect: a token is worth keeping once a connection with it has opened. */
export const storeConnectedToken = async () => {
  const token = Messenger.getConnectedToken();
  if (token) await saveToken(token);
};
