import { css } from 'react-native-reanimated';

/** The red dot beside a running clock. */
export const { BLINKING } = css.create({
  BLINKING: {
    animationName: { from: { opacity: 1 }, to: { opacity: 0.15 } },
    animationDuration: 600,
    animationIterationCount: 'infinite',
    animationDirection: 'alternate',
  },
});
