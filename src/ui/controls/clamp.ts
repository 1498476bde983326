/** How far content may exceed the collapsed height before it is cut. */
const OVERFLOW_SLOP = 8;

/** Cuts between lines, never through one. */
export const snapToLines = (height: number, lineHeight = 0) =>
  lineHeight > 0 ? lineHeight * Math.max(1, Math.floor(height / lineHeight)) : height;

export function clampState(natural: number | null, collapsed: number, expanded: boolean) {
  const toggle = natural !== null && natural - collapsed > OVERFLOW_SLOP;
  return { clamped: toggle && !expanded, toggle };
}
