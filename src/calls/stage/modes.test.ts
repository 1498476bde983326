/*
 * Checks which layout a call gets from the user's preference, a pin, a shared screen and the
 * number of people, and which layouts are offered.
 */
import { availableModes, resolveCallMode } from './modes';

type Situation = Parameters<typeof resolveCallMode>[0];

/**
 * The plain case; each row below changes only what it names.
 */
const FEW: Situation = {
  preference: null,
  hasPin: false,
  screenShare: false,
  screenShareAutoSwitch: true,
  overflowing: false,
};
const MANY = { overflowing: true };

// A preference with nothing to show counts as none: gallery, or speaker when people overflow. A
// chosen gallery stays even then, but yields to a shared screen unless automatic switching is off.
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
])('a call is shown as %s with %j', (mode, situation) => {
  expect(resolveCallMode({ ...FEW, ...situation })).toBe(mode);
});

test('only modes that have something to show are offered', () => {
  expect(availableModes(false)).toEqual(['gallery', 'speaker']);
  expect(availableModes(true)).toEqual(['gallery', 'speaker', 'pinned']);
});
