import { chatKey, type ChatKey, type ChatRef } from '@/store/chatKey';
import { keyMap, type KeyMap } from '@/store/keyMap';

import type { TimelineItem } from './types';

export type Run = readonly TimelineItem[];

/**
 * The chats in the order of the list: the highest `order` first, each chat once. Immutable like a KeyMap,
 * and kept in short runs, so that a new message moves its chat as fast among ten thousand as among a hundred.
 */
export interface OrderedChats {
  readonly size: number;
  get(key: ChatKey): TimelineItem | undefined;
  /** The first `count` chats, all of them without one. */
  toArray(count?: number): TimelineItem[];
  /** Whether the chat is among the first `count`. */
  isAmongFirst(count: number, key: ChatKey): boolean;
  /** Gives one chat another order, and with it the place that sorting would give it, or adds it. */
  bump(chat: ChatRef, order: number): OrderedChats;
  /** Adds the chats that are new; `update` says what becomes of the item of a known one. */
  merge(
    received: readonly TimelineItem[],
    update: (held: TimelineItem, received: TimelineItem) => TimelineItem,
  ): OrderedChats;
  delete(key: ChatKey): OrderedChats;
  /** The chats that the other list lacks or holds with another order. */
  keysChangedIn(other: OrderedChats): ChatKey[];
  /** The runs in their order. Those without a change stay the same arrays, so what is made of them can be kept. */
  mapRuns<T>(map: (run: Run) => T): T[];
  runOf(item: TimelineItem): Run;
}

const RUN_LENGTH = 64;

export const itemKey = ({ id, type }: TimelineItem) => chatKey(id, type);

const cut = (items: Run): Run[] => {
  if (items.length < 2 * RUN_LENGTH) return items.length ? [items] : [];
  const runs: Run[] = [];
  for (let at = 0; at < items.length; at += RUN_LENGTH) runs.push(items.slice(at, at + RUN_LENGTH));
  return runs;
};

/** Halves its way to the first entry that passes; all entries after that one must pass too. */
const firstIndex = <T>(list: readonly T[], passes: (entry: T) => boolean) => {
  let [low, high] = [0, list.length];
  while (low < high) {
    const middle = (low + high) >>> 1;
    if (passes(list[middle])) high = middle;
    else low = middle + 1;
  }
  return low;
};

const firstRun = (runs: readonly Run[], passes: (order: number) => boolean) =>
  firstIndex(runs, (run) => passes(run[run.length - 1].order));

/** Like `take` and `put`, it changes the given copy of the runs, never a run. */
const splice = (runs: Run[], at: number, place: number, removed: number, added: Run) => {
  const run = [...(runs[at] ?? [])];
  run.splice(place, removed, ...added);
  runs.splice(at, 1, ...cut(run));
};

const runWith = (runs: readonly Run[], item: TimelineItem) => {
  let at = firstRun(runs, (order) => order <= item.order);
  while (!runs[at].includes(item)) at++;
  return at;
};

const take = (runs: Run[], item: TimelineItem) => {
  const at = runWith(runs, item);
  splice(runs, at, runs[at].indexOf(item), 1, []);
};

/** Puts an item before the first one whose order passes. */
const put = (runs: Run[], item: TimelineItem, passes: (order: number) => boolean) => {
  const at = Math.max(0, Math.min(firstRun(runs, passes), runs.length - 1));
  const place = firstIndex(runs[at] ?? [], ({ order }) => passes(order));
  splice(runs, at, place, 0, [item]);
};

class Runs implements OrderedChats {
  constructor(
    private readonly runs: readonly Run[],
    private readonly byKey: KeyMap<ChatKey, TimelineItem>,
  ) {}

  get size() {
    return this.byKey.size;
  }

  get(key: ChatKey) {
    return this.byKey.get(key);
  }

  toArray(count = Infinity) {
    const items: TimelineItem[] = [];
    for (const run of this.runs) {
      if (items.length >= count) break;
      items.push(...run);
    }
    return items.slice(0, count);
  }

  isAmongFirst(count: number, key: ChatKey) {
    const held = this.get(key);
    let left = count;
    for (const run of this.runs) {
      if (!held || left <= 0) return false;
      const place = run.indexOf(held);
      if (place >= 0) return place < left;
      left -= run.length;
    }
    return false;
  }

  bump({ chatId, chatType }: ChatRef, order: number): OrderedChats {
    const key = chatKey(chatId, chatType);
    const held = this.get(key);
    if (held?.order === order || !Number.isFinite(order)) return this;
    const item = { ...held, id: chatId, type: chatType, order };
    const runs = [...this.runs];
    if (held) take(runs, held);
    // Among equal orders, a chat that sinks to them stays above, any other comes last.
    const sinks = held !== undefined && order < held.order;
    put(runs, item, (other) => (sinks ? other <= order : other < order));
    return new Runs(runs, this.byKey.set(key, item));
  }

  merge(received: Run, update: (held: TimelineItem, received: TimelineItem) => TimelineItem) {
    const added: ChatKey[] = [];
    let byKey = this.byKey;
    for (const item of received) {
      const key = itemKey(item);
      const held = byKey.get(key);
      if (!held) added.push(key);
      byKey = byKey.set(key, held ? update(held, item) : item);
    }
    if (byKey === this.byKey) return this;
    const keys = [...this.toArray().map(itemKey), ...added];
    const items = keys.map((key) => byKey.get(key) as TimelineItem);
    return new Runs(cut(items.sort((a, b) => b.order - a.order)), byKey);
  }

  delete(key: ChatKey): OrderedChats {
    const held = this.get(key);
    if (!held) return this;
    const runs = [...this.runs];
    take(runs, held);
    return new Runs(runs, this.byKey.delete(key));
  }

  keysChangedIn(other: OrderedChats) {
    return this.byKey.keysChangedIn((other as Runs).byKey);
  }

  mapRuns<T>(map: (run: Run) => T) {
    return this.runs.map(map);
  }

  runOf(item: TimelineItem) {
    return this.runs[runWith(this.runs, item)];
  }
}

export const noChats: OrderedChats = new Runs([], keyMap());
