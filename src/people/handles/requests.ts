/*
 * Asks the server about handles: the user's own, whether one is free, which ones match a prefix
 * and where one leads. Only loading and setting the own username touch the store, through
 * `setHandle`; the others hand their result straight to the caller. Every request asks for a
 * confirmed answer or goes through `changeFor`, and the readers turn the loose fields into the
 * types below.
 */
import {
  asFilledText,
  asId,
  asListOf,
  asOneOf,
  asOpenRecord,
  asRecord,
  asText,
  type Reader,
} from '@/lib/readers';
import { confirmed, request } from '@/lib/request';
import { authActions } from '@/session/slice';
import { changeFor } from '@/store/change';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import type { HandleKind } from './rules';

export interface HandleTarget {
  kind: HandleKind | 'group';
  id: number;
}

export interface HandleHit extends HandleTarget {
  /** Without the "@". */
  handle: string;
}

export interface HandleCheck {
  available: boolean;
  /** Why not, as a code. */
  reason?: string;
}

const target = { kind: asOneOf('user', 'bot', 'channel', 'group'), id: asId };
const asTarget: Reader<HandleTarget> = asRecord(target);
const asHit: Reader<HandleHit> = asRecord({ ...target, handle: asFilledText });

const asGiven = asOpenRecord({ handle: asText });

const textOr = <T>(value: unknown, otherwise: T) => (typeof value === 'string' ? value : otherwise);

/** The user's own. */
export const loadMyUsername = needed(() => async (dispatch) => {
  // Only an ok answer changes the store. If its handle isn't text, null is stored, while a failed
  // answer leaves the username as it was.
  const reply = await dispatch(
    load(request('getMyUsername', {}, confirmed), ({ ok, fields }) =>
      ok ? [authActions.setHandle(textOr(fields.handle, null))] : [],
    ),
  );
  return !!reply?.decided;
});

/**
 * Stores the handle that the server gives back, not the one typed; an answer without one sets
 * null.
 */
export const setUsername = (wanted: string) =>
  changeFor('setUsername', { handle: wanted }, asGiven, ({ handle = null }) =>
    authActions.setHandle(handle),
  );

/** Null when nobody answered. */
export const checkHandle =
  (handle: string, kind: HandleKind = 'user'): AppThunk<Promise<HandleCheck | null>> =>
  async () => {
    // A refusal becomes an unavailable handle with the code as its reason, for example
    // RATE_LIMITED. Only a lost answer gives null.
    const { ok, refused, code, fields } = await request('checkHandle', { handle, kind }, confirmed);
    if (ok)
      return { available: fields.available === true, reason: textOr(fields.reason, undefined) };
    return refused ? { available: false, reason: code } : null;
  };

export const searchHandles =
  (prefix: string): AppThunk<Promise<HandleHit[]>> =>
  async () => {
    const { ok, fields } = await request('searchHandles', { prefix }, confirmed);
    // A failed search and an unreadable list both look like no hits to the caller.
    return (ok && asListOf(asHit)(fields.results)) || [];
  };

export const resolveHandle =
  (handle: string): AppThunk<Promise<HandleTarget | null>> =>
  async () => {
    const { ok, fields } = await request('resolveHandle', { handle }, confirmed);
    // Null covers an unknown handle, a failed request and an unreadable answer; callers can't tell
    // them apart.
    return (ok && asTarget(fields)) || null;
  };
