import { isRecord } from '@/lib/isRecord';
import { Messenger } from '@/lib/messenger';
import { secureStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';
import { secureStore } from '@/platform/secureStore';

const TOKEN_KEY = 'auth_jwt';
const DEFAULT_SKEW_SECONDS = 30;

/** What a session token says about itself; only the server checks its signature. */
export interface JwtClaims {
  user: number;
  role?: string;
  /** Unix seconds. */
  exp?: number;
}

export type StoredSession =
  /** The storage can't be read now, which says nothing about the session. */
  | { status: 'unavailable' }
  | { status: 'none' }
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

export const loadSession = async (): Promise<StoredSession> => {
  try {
    const jwt = await secureStorage.get(TOKEN_KEY);
    const claims = jwt && !isExpired(jwt) ? decodeJwt(jwt) : null;
    return jwt && claims ? { status: 'session', jwt, userId: claims.user } : { status: 'none' };
  } catch (error) {
    warnBg('loadSession', error);
    return { status: 'unavailable' };
  }
};

let lastWrite: Promise<void> = Promise.resolve();

/** Writes go one after the other, or a slow old one would overtake a newer token or a logout. */
const write = (tag: string, step: () => Promise<void>) => {
  lastWrite = lastWrite.then(step).catch((error) => warnBg(tag, error));
  return lastWrite;
};

export const saveToken = (token: string) =>
  write('saveToken', () => secureStorage.set(TOKEN_KEY, token));

export const clearToken = () =>
  write('clearToken', async () => {
    try {
      await secureStorage.remove(TOKEN_KEY);
    } catch (error) {
      warnBg('clearToken', error);
      // `secureStorage.set` may delete first, which has just failed. No text reads as no token.
      await secureStore.set(TOKEN_KEY, '');
    }
  });

/** For every connect: a token is worth keeping once a connection with it has opened. */
export const storeConnectedToken = async () => {
  const token = Messenger.getConnectedToken();
  if (token) await saveToken(token);
};
