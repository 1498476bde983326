import type { CSSProperties } from 'react';
import { StyleSheet, type StyleProp } from 'react-native';

interface DomStyle {
  className?: string;
  style?: CSSProperties;
}

/** A way through styles that have followed each other, and what they come to. */
interface Step {
  result?: DomStyle;
  next?: WeakMap<object, Step>;
}

// In a browser the sheet is also what turns styles into classes, and into what no class has.
const resolve = StyleSheet as unknown as (
  styles: unknown,
  options: object,
) => [string, CSSProperties | null];

const start: Step = {};

const follow = (step: Step, style: unknown): Step => {
  if (!style || typeof style !== 'object') return step;
  if (Array.isArray(style)) return style.reduce(follow, step);
  step.next ??= new WeakMap();
  let next = step.next.get(style);
  if (!next) step.next.set(style, (next = {}));
  return next;
};

/** For elements of our own in a browser. Rows of a list look alike, so it is worked out for the first one. */
export const domStyle = (styles: StyleProp<object>): DomStyle => {
  const step = follow(start, styles);
  if (!step.result) {
    const [className, style] = resolve(styles, { writingDirection: 'ltr' });
    step.result = { className: className || undefined, style: style ?? undefined };
  }
  return step.result;
};
