/** Hands a request's field back with its type, or throws what is wrong with it. */
export type Check<T> = (value: unknown, name: string) => T;

/** A check for each field. */
export type Fields<V> = { [K in keyof V]: Check<V[K]> };

/** Fields that may be missing become optional. */
export type Values<V> = { [K in keyof V as undefined extends V[K] ? never : K]: V[K] } & {
  [K in keyof V as undefined extends V[K] ? K : never]?: V[K];
};

/** Names the field at fault; never quotes a text, since that may be a secret. */
export class Malformed extends Error {}

const describe = (value: unknown) => {
  if (value === undefined) return 'missing';
  if (typeof value === 'number' || typeof value === 'boolean' || value === null) return `${value}`;
  if (typeof value === 'string') return value ? 'a text' : 'an empty text';
  return Array.isArray(value) ? `a list of ${value.length}` : 'a record';
};

const rule =
  <T>(expected: string, fits: (value: unknown) => boolean): Check<T> =>
  (value, name) => {
    if (fits(value)) return value as T;
    throw new Malformed(`${name} is ${describe(value)}, not ${expected}`);
  };

export const text = rule<string>('a text', (value) => typeof value === 'string');
/** Clients cut off what nobody sees. */
const isTrimmed = (value: unknown): value is string =>
  typeof value === 'string' && value === value.trim();

export const trimmedText = rule<string>('a text without blanks around it', isTrimmed);
export const filledText = rule<string>(
  'a filled text without blanks around it',
  (value) => isTrimmed(value) && value !== '',
);
export const positive = rule<number>(
  'a number above 0',
  (value) => Number.isFinite(value) && Number(value) > 0,
);
export const flag = rule<boolean>('true or false', (value) => typeof value === 'boolean');
export const anyRecord = rule<Record<string, unknown>>(
  'a record',
  (value) => typeof value === 'object' && value !== null && !Array.isArray(value),
);
export const amount = rule<number>('a number', Number.isFinite);
export const id = rule<number>('an id', (value) => Number.isInteger(value) && Number(value) > 0);

export const exactly = <T extends string | number | boolean>(wanted: T) =>
  rule<T>(String(wanted), (value) => value === wanted);

export const oneOf = <T extends string>(...allowed: T[]) =>
  rule<T>(allowed.join(' or '), (value) => allowed.includes(value as T));

export const between = (least: number, most: number) =>
  rule<number>(
    `a whole number from ${least} to ${most}`,
    (value) => Number.isInteger(value) && Number(value) >= least && Number(value) <= most,
  );

/** A text of at most so many UTF-16 units, and a filled one unless `least` is 0. */
export const textUpTo = (most: number, least = 1) =>
  rule<string>(
    `a text of ${least} to ${most} without blanks around it`,
    (value) => isTrimmed(value) && value.length >= least && value.length <= most,
  );

export const matching = (pattern: RegExp, expected: string) =>
  rule<string>(expected, (value) => typeof value === 'string' && pattern.test(value));

export const uuid = matching(/^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i, 'a UUID');

export const optional =
  <T>(check: Check<T>): Check<T | undefined> =>
  (value, name) =>
    value === undefined ? undefined : check(value, name);

export const nullable =
  <T>(check: Check<T>): Check<T | null> =>
  (value, name) =>
    value === null ? null : check(value, name);

export const listOf =
  <T>(check: Check<T>, least = 0, most = Infinity): Check<T[]> =>
  (value, name) => {
    const list = rule<unknown[]>(
      `a list of ${least} to ${most}`,
      (held) => Array.isArray(held) && held.length >= least && held.length <= most,
    )(value, name);
    return list.map((item, index) => check(item, `${name}[${index}]`));
  };

/** Every field has its check, and nothing else may be there. */
export const record =
  <V extends object>(fields: Fields<V>): Check<Values<V>> =>
  (value, name) => {
    const held = anyRecord(value, name || 'it');
    const path = (key: string) => (name ? `${name}.${key}` : key);
    for (const key of Object.keys(held)) {
      if (!Object.hasOwn(fields, key)) throw new Malformed(`${path(key)} is not a known field`);
    }
    for (const key of Object.keys(fields)) fields[key as keyof V](held[key], path(key));
    return held as Values<V>;
  };

/** Records of several kinds, told apart by their field `type`. */
export const byType =
  <T extends { type: string }>(kinds: {
    [K in T['type']]: Check<Extract<T, { type: K }>>;
  }): Check<T> =>
  (value, name) => {
    const names = Object.keys(kinds) as T['type'][];
    return kinds[oneOf(...names)(anyRecord(value, name).type, `${name}.type`)](value, name);
  };

/** A rule over several fields; the verdict begins with the name of the one at fault. */
export const where =
  <T>(check: Check<T>, faultOf: (value: T) => string | false | undefined): Check<T> =>
  (value, name) => {
    const held = check(value, name);
    const fault = faultOf(held);
    if (fault) throw new Malformed(name ? `${name}.${fault}` : fault);
    return held;
  };
