/*
 * Runs real pixel sizes through `calculateMediaLayout` with the app's own layout config, so a
 * change of that config can move the expected numbers. Each row is a room, a source size, and the
 * resulting box with its fit. The rows go through plain scaling, cropping, enlarging, missing
 * sizes and a room narrower than the least width.
 */
import { config } from '@/lib/config';

import { calculateMediaLayout } from './mediaLayout';

const phone = { availableWidth: 373, viewportHeight: 800, isMobile: true };
/**
 * The height of 300 has no influence: off mobile only the configured limit counts, so 4000 by 3000
 * still gets 360.
 */
const tablet = { availableWidth: 600, viewportHeight: 300, isMobile: false };

// A row without a source height, or with NaN for it, expects the fallback ratio.
test.each([
  ['a photo', phone, [4000, 3000], [306, 229, 'contain']],
  ['a tall photo', phone, [1080, 1920], [279, 496, 'contain']],
  ['a panorama', phone, [5000, 1000], [306, 120, 'cover']],
  ['a strip', phone, [1000, 5000], [180, 496, 'cover']],
  ['a small picture grows to twice its size', phone, [100, 100], [200, 200, 'contain']],
  ['a tiny one may be narrower than others', phone, [50, 50], [100, 100, 'contain']],
  ['no size', phone, [], [306, 172, 'contain']],
  ['half a size', phone, [400, NaN], [306, 172, 'contain']],
  ['little room', { ...phone, availableWidth: 150 }, [500, 500], [150, 180, 'cover']],
  ['a tablet', tablet, [4000, 3000], [480, 360, 'contain']],
  ['a video on a tablet', tablet, [1920, 1080], [480, 270, 'contain']],
])('%s', (_, room, [sourceWidth, sourceHeight], [width, height, fit]) => {
  const box = calculateMediaLayout({ ...room, sourceWidth, sourceHeight }, config.mediaLayout);
  expect(box).toEqual({ width, height, fit, usedFallbackRatio: !sourceHeight });
});
