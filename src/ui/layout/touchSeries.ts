import type { GestureResponderEvent } from 'react-native';

/** Taps at one place that follow each other faster are one haste. */
const PAUSE_MS = 400;
const DISTANCE = 40;

const last = { series: 0, x: 0, y: 0, at: -Infinity };

/** Browsers tell of mice, too, and count their clicks: 2 is a double click. 0 for a finger. */
const mouseClicks = () => {
  const { type, detail } = (globalThis.event ?? {}) as Partial<UIEvent>;
  return type === 'mousedown' ? (detail ?? 0) : 0;
};

/** The taps of somebody who taps again, because nothing seems to happen yet, share a number. */
export const touchSeries = () => last.series;

/** Hears of every touch before anything is pressed, and takes none. */
export function noteTouch({ nativeEvent }: GestureResponderEvent) {
  const { pageX: x, pageY: y, timestamp: at } = nativeEvent;
  const isNear = Math.hypot(x - last.x, y - last.y) <= DISTANCE;
  const isHasty = mouseClicks() ? mouseClicks() > 1 : isNear && at - last.at <= PAUSE_MS;
  if (!isHasty) last.series += 1;
  Object.assign(last, { x, y, at });
  return false;
}
