import { theme } from '@/ui/theme';

import { availableModes, chromePadding, resolveCallMode, stageChromePadding } from './modes';

type Situation = Parameters<typeof resolveCallMode>[0];

const FEW: Situation = {
  preference: null,
  hasPin: false,
  fullscreen: false,
  screenShare: false,
  screenShareAutoSwitch: true,
  overflowing: false,
};
const MANY = { overflowing: true };

test.each<[string, Partial<Situation>]>([
  ['gallery', {}],
  ['speaker', MANY],
  ['speaker', { preference: 'speaker' }],
  ['gallery', { preference: 'gallery', ...MANY }],
  ['pinned', { preference: 'pinned', hasPin: true }],
  ['gallery', { preference: 'pinned' }],
  ['speaker', { preference: 'pinned', ...MANY }],
  ['screen_share', { preference: 'gallery', screenShare: true }],
  ['gallery', { preference: 'gallery', screenShare: true, screenShareAutoSwitch: false }],
  ['screen_share', { preference: 'screen_share', screenShare: true, screenShareAutoSwitch: false }],
  ['speaker', { preference: 'screen_share', ...MANY }],
  ['fullscreen', { fullscreen: true, screenShare: true }],
])('a call is shown as %s with %j', (mode, situation) => {
  expect(resolveCallMode({ ...FEW, ...situation })).toBe(mode);
});

test('only modes that have something to show are offered', () => {
  expect(availableModes({ hasPin: false, screenShare: false })).toEqual(['gallery', 'speaker']);
  expect(availableModes({ hasPin: true, screenShare: true })).toEqual([
    'gallery',
    'speaker',
    'pinned',
    'screen_share',
  ]);
});

test('a stage keeps clear of bar and controls; what has not been measured counts as nothing', () => {
  expect(chromePadding({ top: 24, bottom: 16 }, theme, 88)).toEqual({
    paddingTop: 88,
    paddingBottom: 140,
  });
  expect(stageChromePadding({ controlsHeight: 60, safeTop: -4, gap: NaN })).toEqual({
    top: 0,
    bottom: 60,
  });
});
