/*
 * Covers three pure functions: which parts a media bubble shows, when the media of a lone forward
 * is taken as the message's own, and how much width a row takes from its bubble. The first two
 * tables change a few facts from a base case, so a row shows what those facts do.
 */
import { theme } from '@/ui/theme';

import { bubbleRowInsets, mediaBubbleLayout, shouldHoistForward } from './mediaBubbleLayout';

/**
 * A photo with a sender to name, nothing around it and room for the time on it.
 */
const photo = {
  hasRenderableMedia: true,
  hasBlockingForward: false,
  mediaFillsMetaCorner: true,
  hasText: false,
  hasQuote: false,
  hasForwards: false,
  hasSenderPlate: true,
  hasReactions: false,
  hasAudio: false,
  deleted: false,
};

// A caption calls for a bottom section, which lets the sender plate appear, which in turn needs
// the top section. A reply has no bottom section, so its time stays on the media.
test.each([
  ['a photo alone names nobody', {}, 'flush overlayMeta'],
  ['with a caption', { hasText: true }, 'flush showSenderPlate topSection bottomSection'],
  ['with reactions', { hasReactions: true }, 'flush showSenderPlate topSection bottomSection'],
  ['an own one with a caption', { hasText: true, hasSenderPlate: false }, 'flush bottomSection'],
  ['a reply', { hasQuote: true }, 'flush showSenderPlate topSection overlayMeta'],
  ['an own forward', { hasForwards: true, hasSenderPlate: false }, 'flush topSection overlayMeta'],
  [
    'no room for the time',
    { mediaFillsMetaCorner: false },
    'flush showSenderPlate topSection bottomSection',
  ],
  ['a forward with photos of its own', { hasBlockingForward: true }, 'showSenderPlate'],
  ['no usable address', { hasRenderableMedia: false, hasText: true }, 'showSenderPlate'],
  ['deleted', { deleted: true }, 'showSenderPlate'],
])('%s', (_, facts, expected) => {
  // Joins the names of the true flags in the order the layout object lists them, so reordering its
  // fields breaks the expected strings.
  const layout = Object.entries(mediaBubbleLayout({ ...photo, ...facts }));
  expect(layout.flatMap(([name, holds]) => (holds ? name : [])).join(' ')).toBe(expected);
});

test.each([
  [{}, true],
  [{ hasText: true }, false],
  [{ hasAudio: true }, false],
  [{ hasMedia: false }, false],
])('a single forward with %j', (facts, expected) => {
  const forward = { hasMedia: true, hasAudio: false, hasVideoNote: false, hasText: false };
  const input = { forwardsCount: 1, forward: { ...forward, ...facts }, hasOwnMedia: false };
  expect(shouldHoistForward(input)).toBe(expected);
  expect(shouldHoistForward({ ...input, forwardsCount: 2 })).toBe(false);
  expect(shouldHoistForward({ ...input, hasOwnMedia: true })).toBe(false);
});

it('leaves a bubble the row without its margins and the avatars', () => {
  // By the formula, 2 × (8 + 2) makes 20, and an avatar of 28 with a space of 4 brings it to 52.
  expect([false, true].map((hasAvatars) => bubbleRowInsets(theme, hasAvatars))).toEqual([20, 52]);
});
