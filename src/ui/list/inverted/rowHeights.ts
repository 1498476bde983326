import { sameEnds } from '@/platform/sameEnds';

/**
 * What a list knows of its rows' heights: the measured one, else an estimate. That is asked for once, so that
 * the space that stands for rows not drawn never changes by itself.
 */
export class RowHeights<T> {
  private readonly measured = new Map<string, number>();
  private readonly estimated = new Map<string, number>();
  private items: readonly T[] = [];
  /** Of the items, in their order. */
  private heights: number[] = [];
  /** The distance of each row from the first, right as far as `summed`. */
  private readonly tops = [0];
  private summed = 0;

  constructor(
    private readonly keyOf: (item: T) => string,
    private readonly estimate: (item: T) => number,
  ) {}

  /** Long lists change one row at a time, so only what is new is looked up. */
  use(items: readonly T[]) {
    const { items: held, heights } = this;
    if (items === held) return;
    const { start, end } = sameEnds(held, items);
    const fresh = items.slice(start, items.length - end).map((item) => this.lookUp(item));
    this.heights = heights.slice(0, start).concat(fresh, heights.slice(held.length - end));
    this.items = items;
    this.summed = Math.min(this.summed, start);
  }

  height(index: number) {
    return this.heights[index] ?? 0;
  }

  top(index: number) {
    for (; this.summed < index; this.summed++) {
      this.tops[this.summed + 1] = this.tops[this.summed] + this.heights[this.summed];
    }
    return this.tops[index];
  }

  isMeasured(index: number) {
    return this.measured.has(this.keyOf(this.items[index]));
  }

  /** `near` is where the row was when it was drawn. */
  measure(key: string, near: number, height: number) {
    if (this.measured.get(key) === height) return;
    this.measured.set(key, height);
    const index = this.indexOf(key, near);
    if (index < 0) return;
    this.heights[index] = height;
    this.summed = Math.min(this.summed, index);
  }

  indexOf(key: string, near = -1) {
    const item = this.items[near];
    if (item !== undefined && this.keyOf(item) === key) return near;
    return this.items.findIndex((other) => this.keyOf(other) === key);
  }

  /** The list has another width: what was measured is no more than an estimate. */
  doubt() {
    for (const [key, height] of this.measured) this.estimated.set(key, height);
    this.measured.clear();
  }

  private lookUp(item: T) {
    const key = this.keyOf(item);
    const known = this.measured.get(key) ?? this.estimated.get(key);
    if (known !== undefined) return known;
    const estimate = this.estimate(item);
    this.estimated.set(key, estimate);
    return estimate;
  }
}
