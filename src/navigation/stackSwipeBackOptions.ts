/** For every stack: a swipe from anywhere on the screen goes back, not only from its edge. */
export const stackSwipeBackOptions = { fullScreenGestureEnabled: true } as const;
