/** The server's clock; a phone's may show another time. */
export const clock = {
  aheadMs: 0,
  now: () => Date.now() + clock.aheadMs,
};
