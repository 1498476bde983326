/**
 * An immutable map for what grows with the number of chats, people or messages: a changed copy shares
 * all but a few small pieces with the original, so one new message costs the same with ten thousand
 * chats as with ten. Its order is fixed but arbitrary. Maps that stay small are plain records.
 */
export interface KeyMap<K extends Key, V> {
  readonly size: number;
  get(key: K): V | undefined;
  has(key: K): boolean;
  /** The same map when the value is already there. */
  set(key: K, value: V): KeyMap<K, V>;
  /** The same map when the key is not there. */
  delete(key: K): KeyMap<K, V>;
  keys(): K[];
  values(): V[];
  entries(): [K, V][];
  /** The keys whose values the other map lacks or has changed; pieces that the two share cost nothing. */
  keysChangedIn(other: KeyMap<K, V>): K[];
}

type Key = string | number;

/** Keys and values in turn, at most LEAF_MAX pairs unless their hashes are equal. */
type Leaf<V> = { readonly pairs: readonly (Key | V)[] };
type Branch<V> = readonly Node<V>[];
type Node<V> = Leaf<V> | Branch<V>;

const BITS = 4;
const FAN_OUT = 1 << BITS;
const LEAF_MAX = 12;
const HASH_BITS = 32;

const EMPTY_LEAF: Leaf<never> = { pairs: [] };

const hashOf = (key: Key) => {
  let hash = 0;
  if (typeof key === 'number') hash = key | 0;
  else for (let i = 0; i < key.length; i++) hash = (Math.imul(hash, 31) + key.charCodeAt(i)) | 0;
  hash = Math.imul(hash ^ (hash >>> 16), 0x45d9f3b);
  return (hash ^ (hash >>> 16)) >>> 0;
};

const isBranch = <V>(node: Node<V>): node is Branch<V> => Array.isArray(node);

const slotOf = (hash: number, depth: number) => (hash >>> (depth * BITS)) & (FAN_OUT - 1);

const indexOf = <V>(leaf: Leaf<V>, key: Key) => {
  for (let i = 0; i < leaf.pairs.length; i += 2) if (leaf.pairs[i] === key) return i;
  return -1;
};

const withSlot = <V>(branch: Branch<V>, slot: number, node: Node<V>): Branch<V> => {
  const copy = branch.slice();
  copy[slot] = node;
  return copy;
};

const split = <V>(leaf: Leaf<V>, depth: number): Branch<V> => {
  const slots: (Key | V)[][] = Array.from({ length: FAN_OUT }, () => []);
  for (let i = 0; i < leaf.pairs.length; i += 2) {
    slots[slotOf(hashOf(leaf.pairs[i] as Key), depth)].push(leaf.pairs[i], leaf.pairs[i + 1]);
  }
  return slots.map((pairs) => (pairs.length ? { pairs } : EMPTY_LEAF));
};

const put = <V>(node: Node<V>, key: Key, value: V, hash: number, depth: number): Node<V> => {
  if (isBranch(node)) {
    const slot = slotOf(hash, depth);
    const next = put(node[slot], key, value, hash, depth + 1);
    return next === node[slot] ? node : withSlot(node, slot, next);
  }
  const at = indexOf(node, key);
  if (at >= 0) {
    if (Object.is(node.pairs[at + 1], value)) return node;
    const pairs = node.pairs.slice();
    pairs[at + 1] = value;
    return { pairs };
  }
  if (node.pairs.length < LEAF_MAX * 2 || depth * BITS >= HASH_BITS) {
    return { pairs: [...node.pairs, key, value] };
  }
  return put(split(node, depth), key, value, hash, depth);
};

const drop = <V>(node: Node<V>, key: Key, hash: number, depth: number): Node<V> => {
  if (isBranch(node)) {
    const slot = slotOf(hash, depth);
    const next = drop(node[slot], key, hash, depth + 1);
    return next === node[slot] ? node : withSlot(node, slot, next);
  }
  const at = indexOf(node, key);
  if (at < 0) return node;
  return { pairs: [...node.pairs.slice(0, at), ...node.pairs.slice(at + 2)] };
};

const collect = <V>(node: Node<V>, into: [Key, V][]) => {
  if (isBranch(node)) for (const child of node) collect(child, into);
  else
    for (let i = 0; i < node.pairs.length; i += 2) {
      into.push([node.pairs[i] as Key, node.pairs[i + 1] as V]);
    }
  return into;
};

/** The entries of the first node in pieces that aren't the very same in the second. */
const unshared = <V>(node: Node<V>, other: Node<V>): [Key, V][] => {
  if (node === other) return [];
  if (!isBranch(node) || !isBranch(other)) return collect(node, []);
  return node.flatMap((child, slot) => unshared(child, other[slot]));
};

class Trie<K extends Key, V> implements KeyMap<K, V> {
  constructor(
    readonly size: number,
    private readonly root: Node<V>,
  ) {}

  get(key: K): V | undefined {
    let node = this.root;
    const hash = hashOf(key);
    for (let depth = 0; isBranch(node); depth++) node = node[slotOf(hash, depth)];
    const at = indexOf(node, key);
    return at < 0 ? undefined : (node.pairs[at + 1] as V);
  }

  has(key: K) {
    return this.get(key) !== undefined;
  }

  set(key: K, value: V): KeyMap<K, V> {
    const root = put(this.root, key, value, hashOf(key), 0);
    if (root === this.root) return this;
    return new Trie<K, V>(this.has(key) ? this.size : this.size + 1, root);
  }

  delete(key: K): KeyMap<K, V> {
    const root = drop(this.root, key, hashOf(key), 0);
    return root === this.root ? this : new Trie<K, V>(this.size - 1, root);
  }

  keys() {
    return this.entries().map(([key]) => key);
  }

  values() {
    return this.entries().map(([, value]) => value);
  }

  entries() {
    return collect(this.root, []) as [K, V][];
  }

  keysChangedIn(other: KeyMap<K, V>) {
    const entries = unshared(this.root, (other as Trie<K, V>).root) as [K, V][];
    return entries.filter(([key, value]) => other.get(key) !== value).map(([key]) => key);
  }
}

const EMPTY = new Trie<never, never>(0, EMPTY_LEAF);

export const keyMap = <K extends Key, V>(entries: Iterable<readonly [K, V]> = []): KeyMap<K, V> => {
  let map = EMPTY as unknown as KeyMap<K, V>;
  for (const [key, value] of entries) map = map.set(key, value);
  return map;
};
