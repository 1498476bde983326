import { AccessibilityInfo, type View } from 'react-native';

import type { Rect } from '@/lib/geometry';
import { warnBg } from '@/lib/warnBg';
import { withTimeout } from '@/lib/withTimeout';
import { hideView } from '@/platform/hideView';
import { measureView } from '@/platform/measureView';
import { readPixels } from '@/platform/viewSnapshot/readPixels';
import { windowSize } from '@/platform/windowSize';

import { addDissolve } from './jobs';
import { buildParticles } from './particles';
import { ACTIVE_DISSOLVE } from './presets';

/** No step may hold a deletion back for longer. */
const STEP_LIMIT_MS = 2500;

/** The list closes the gap at once: until then the particles should no longer look like the bubble. */
const HEAD_START_MS = 350;

const within = <T>(step: Promise<T>) => withTimeout(step, STEP_LIMIT_MS);

const measure = (view: View) => new Promise<Rect>((resolve) => measureView(view, resolve));

/** Lists hold more rows than one sees. */
const isInWindow = ({ y, height }: Rect) => y + height > 0 && y < windowSize().height;

let lastNumber = 0;

async function dissolve(key: string | number, view: View, snapshotView: View, onShown: () => void) {
  if (await within(AccessibilityInfo.isReduceMotionEnabled())) return;
  const rect = await within(measure(view));
  if (rect.width < 1 || rect.height < 1 || !isInWindow(rect)) return;
  const image = await within(readPixels(snapshotView, rect));
  const scale = image.width / rect.width;
  const particles = buildParticles(image.data, image.width, image.height, {
    ...ACTIVE_DISSOLVE,
    particlePx: ACTIVE_DISSOLVE.particlePx * scale,
  });
  if (particles.length === 0) return;

  const { durationMs } = ACTIVE_DISSOLVE;
  await within(
    new Promise<void>((resolve) =>
      addDissolve({
        key: `${key}-${++lastNumber}`,
        image,
        rect,
        particles,
        durationMs,
        scale,
        onShown() {
          onShown();
          setTimeout(resolve, HEAD_START_MS);
        },
        onRemoved: resolve,
      }),
    ),
  );
}

/**
 * Always resolves, once the particles have taken the bubble's place or there will be none. What it gives
 * brings the bubble back, for a message that is still there when its deletion has been answered.
 */
export const dissolveMessage = async (
  key: string | number,
  view?: View,
  snapshotView = view,
): Promise<() => void> => {
  let bringBack = () => {};
  if (view && snapshotView) {
    const hide = () => (bringBack = hideView(snapshotView));
    try {
      await dissolve(key, view, snapshotView, hide);
    } catch (error) {
      warnBg('dissolveMessage', error);
    }
  }
  return () => bringBack();
};
