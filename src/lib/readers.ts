/** Readers take values from outside with their types, so that nothing else gets further. */

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Gives nothing for a value that isn't what it should be. */
export type Reader<T> = (value: unknown) => T | undefined;
export type Shape = Record<string, Reader<unknown>>;
export type Fields<S extends Shape> = {
  [Name in keyof S]: Exclude<ReturnType<S[Name]>, undefined>;
};

const reader =
  <T>(fits: (value: unknown) => boolean): Reader<T> =>
  (value) =>
    fits(value) ? (value as T) : undefined;

/** The last second that a date can hold; formatting a later one fails. */
const LAST_SECOND = 8_640_000_000_000;

const isNumber = (value: unknown): value is number =>
  typeof value === 'number' && Math.abs(value) <= Number.MAX_SAFE_INTEGER;

export const asText = reader<string>((value) => typeof value === 'string');
export const asFilledText = reader<string>((value) => typeof value === 'string' && value !== '');
export const asFlag = reader<boolean>((value) => typeof value === 'boolean');
export const asNumber = reader<number>(isNumber);
export const asCount = reader<number>((value) => Number.isSafeInteger(value) && Number(value) >= 0);
export const asId = reader<number>((value) => Number.isSafeInteger(value) && Number(value) > 0);
/** For an id that may come as a text, as in the parameters of a route and in pushes. */
export const asIdText: Reader<number> = (value) =>
  asId(typeof value === 'string' ? Number(value) : value);
/** Unix seconds. */
export const asTime = reader<number>(
  (value) => isNumber(value) && value >= 0 && value <= LAST_SECOND,
);
export const asAnyRecord = reader<Record<string, unknown>>(isRecord);

export const asOneOf = <T extends string>(...allowed: T[]) =>
  reader<T>((value) => allowed.includes(value as T));

export const eitherOf =
  <A, B>(one: Reader<A>, other: Reader<B>): Reader<A | B> =>
  (value) =>
    one(value) ?? other(value);

/** For what may be missing. */
export const orNull =
  <T>(read: Reader<T>) =>
  (value: unknown): T | null =>
    read(value) ?? null;

const asNull: Reader<null> = (value) => (value === null ? null : undefined);

/** For what a null takes away, while a record without it says nothing. */
export const clearable = <T>(read: Reader<T>): Reader<T | null> => eitherOf(read, asNull);

/** For a value that was written as JSON. */
export const asJsonOf =
  <T>(read: Reader<T>): Reader<T> =>
  (text) => {
    try {
      return read(JSON.parse(String(text)));
    } catch {
      return undefined;
    }
  };

/** Without the items that don't fit. */
export const asListOf =
  <T>(read: Reader<T>): Reader<T[]> =>
  (value) =>
    Array.isArray(value) ? value.map(read).filter((item) => item !== undefined) : undefined;

/** The same for a record by key. */
export const asMapOf =
  <T>(read: Reader<T>): Reader<Record<string, T>> =>
  (value) => {
    if (!isRecord(value)) return undefined;
    const items = Object.entries(value).map(([key, item]) => [key, read(item)] as const);
    return Object.fromEntries(items.filter(([, item]) => item !== undefined)) as Record<string, T>;
  };

/** A record of these fields, all of which must fit. */
export const asRecord = <S extends Shape>(shape: S): Reader<Fields<S>> => {
  const fields = Object.entries(shape);
  return (value) => {
    if (!isRecord(value)) return undefined;
    const taken: Record<string, unknown> = {};
    for (const [name, read] of fields) {
      taken[name] = read(value[name]);
      if (taken[name] === undefined) return undefined;
    }
    return taken as Fields<S>;
  };
};

/** A record without those of these fields that don't fit. Further ones stay as they come. */
export const asOpenRecord = <S extends Shape, Needed extends keyof S = never>(
  shape: S,
  ...needed: Needed[]
): Reader<Partial<Fields<S>> & Pick<Fields<S>, Needed>> => {
  const fields = Object.entries(shape);
  return (value) => {
    if (!isRecord(value)) return undefined;
    const taken = { ...value };
    for (const [name, read] of fields) {
      if (taken[name] === undefined) continue;
      taken[name] = read(taken[name]);
      if (taken[name] === undefined) delete taken[name];
    }
    if (needed.some((name) => taken[name as string] === undefined)) return undefined;
    return taken as Partial<Fields<S>> & Pick<Fields<S>, Needed>;
  };
};

/** Whether the server sent a record that can be told from others; its further fields are trusted. */
export const hasId = <T extends { id: number }>(value: unknown): value is T =>
  isRecord(value) && typeof value.id === 'number';

/** What is no list holds none. */
export const withIds = <T extends { id: number }>(list: unknown): T[] =>
  Array.isArray(list) ? list.filter(hasId<T>) : [];

/** The records in a list from outside; what is no list counts as an empty one. */
export const recordsOf = <T>(list: readonly T[] | null | undefined): T[] =>
  Array.isArray(list) ? list.filter((item) => typeof item === 'object' && item !== null) : [];
