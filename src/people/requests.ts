/*
 * Fetches people by id, as contacts or by search, and puts whoever comes into the users slice. A
 * request's answer is read into a usable form and passed to `load` along with a function that
 * names the store actions for it; an answer that can't be used names none or changes nothing. The
 * searches also return their hits, as the order and the handles aren't in the store.
 */
import {
  asFlag,
  asId,
  asListOf,
  asNumber,
  asOpenRecord,
  asText,
  eitherOf,
  hasId,
  orNull,
  type Reader,
  withIds,
} from '@/lib/readers';
import { request } from '@/lib/request';
import { load } from '@/store/load';
import { needed } from '@/store/needed';
import type { AppThunk } from '@/store/types';

import { searchHandles } from './handles/requests';
import { asUserFields } from './mergeUsers';
import { usersActions } from './slice';
import type { User, UserSearchHit } from './types';

const { upsertMany, upsertOne } = usersActions;

/**
 * The id is the one field a row can't do without.
 */
const asFields = asOpenRecord(
  {
    id: asId,
    display_name: asText,
    first_name: asText,
    last_name: asText,
    photo_small: asText,
    handle: orNull(asText),
    joined_date: eitherOf(asNumber, asText),
    isAuthenticAccount: asFlag,
  },
  'id',
);

/**
 * The spread order matters: these come first, so that a text which was read replaces its empty
 * default.
 */
const BARE = { display_name: '', first_name: '', last_name: '', photo_small: '' };

/** Texts that the server leaves out, or sends in another form, are empty. */
const asUserHit: Reader<UserSearchHit> = (value) => {
  const fields = asFields(value);
  return fields && { ...BARE, ...fields };
};

/**
 * Resolves to whether the question is settled: true for an empty list, which sends nothing, and
 * for a decided answer, false when none came. The body goes to the store as it is, a list or a
 * record by id.
 */
export const getUsers = needed((userIds: number[]) => async (dispatch) => {
  if (!userIds.length) return true;
  const answer = request('getUsers', { userIds });
  const reply = await dispatch(load(answer, ({ ok, raw }) => (ok ? [upsertMany(raw)] : [])));
  return !!reply?.decided;
});

/** Of the authors or participants given, loads those whom the client has never heard of. */
export const loadUnknownUsers =
  (userIds: Iterable<number | null | undefined>): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { entities } = getState().users;
    // Zero, negative and missing ids are skipped, and the `Set` removes repeats: of 5, 5, 0, null
    // and a known 8, only 5 is asked for. A person in the store without a name counts as known.
    const isUnknown = (id?: number | null): id is number => !!id && id > 0 && !entities.has(id);
    await dispatch(getUsers([...new Set(userIds)].filter(isUnknown)));
  };

/**
 * The body itself is the user. Without an id in it the store stays as it was, which covers
 * refusals too.
 */
export const fetchUser =
  (userId: number): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const answer = request('getUser', { userId });
    await dispatch(load(answer, ({ raw }) => (hasId<User>(raw) ? [upsertOne(raw)] : [])));
  };

/** People the user has written with; null when they don't come. */
export const loadContactsPage =
  (limit: number, offset: number): AppThunk<Promise<User[] | null>> =>
  async (dispatch) => {
    const answer = request('getContacts', { offset, limit });
    // Null when the body is no list, so that a failure differs from a page with nobody on it.
    const contacts = answer.then(({ raw }) => {
      const people = asListOf(asUserFields)(raw);
      return people ? withIds<User>(people) : null;
    });
    return (
      (await dispatch(load(contacts, (people) => (people ? [upsertMany(people)] : [])))) ?? null
    );
  };

/**
 * Gives an empty list for a failure as well as for an empty page. Use `loadContactsPage` where the
 * two must be told apart.
 */
export const getContacts =
  (limit = 50, offset = 0): AppThunk<Promise<User[]>> =>
  async (dispatch) =>
    (await dispatch(loadContactsPage(limit, offset))) ?? [];

/**
 * Prefers `display_name`, then joins whichever of the other two names are there: '' with 'Ян' and
 * '' gives 'Ян', without stray spaces.
 */
const userOf = ({ id, display_name, first_name, last_name, photo_small }: UserSearchHit): User => ({
  id,
  name: display_name || [first_name, last_name].filter(Boolean).join(' ').trim(),
  avatar: photo_small || null,
  isPhoneVerified: false,
  career: null,
});

export const searchUsers =
  (query: string, count = 50): AppThunk<Promise<UserSearchHit[]>> =>
  async (dispatch) => {
    // Trimming is only for this check; the query is sent as typed.
    if (!query.trim()) return [];
    const answer = request('globalUserSearch', { query, count, offset: 0 });
    // An unreadable answer becomes an empty list, and storing nobody changes nothing.
    const hits = answer.then(({ raw }) => asListOf(asUserHit)(raw) ?? []);
    return (await dispatch(load(hits, (people) => [upsertMany(people.map(userOf))]))) ?? [];
  };

export const searchUsersByHandle =
  (prefix: string): AppThunk<Promise<UserSearchHit[]>> =>
  async (dispatch, getState) => {
    if (!prefix.trim()) return [];
    const found = (await dispatch(searchHandles(prefix))) ?? [];
    const hits = found.filter(({ kind }) => kind === 'user');
    // A function, not a value, because the state has to be read anew after the look-up: the names
    // and photos it brings are used in the hits below.
    const known = (id: number) => getState().users.entities.get(id);
    // Asks only for people without a name in the store; when all have one, the list is empty and
    // no request goes out.
    await dispatch(getUsers(hits.map(({ id }) => id).filter((id) => !known(id)?.name)));
    return hits.map(({ id, handle }) => ({
      id,
      display_name: known(id)?.name ?? `@${handle}`,
      first_name: '',
      last_name: '',
      photo_small: known(id)?.avatar ?? '',
      handle,
    }));
  };
