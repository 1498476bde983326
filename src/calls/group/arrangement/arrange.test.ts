/*
 * Runs `arrange` on made-up stages and `chooseMain` on made-up candidates. A scene goes in as
 * plain data, and the checks read the mode, the participants not marked hidden and the coordinates
 * that come out. Nothing is rendered and no state passes between cases. The sizes are chosen so
 * that the same number of people fits on one screen and overflows on another.
 */
import { expect, it } from 'vitest';

import { arrange, chooseMain } from './arrange';
import { DEFAULT_CALL_VIEW } from '../../slice';
import type { CallView } from '../../types';

const PHONE = { width: 396, height: 640, expanded: false };
const PHONE_ON_ITS_SIDE = { width: 899, height: 220, expanded: false };
const TABLET = { width: 1264, height: 620, expanded: true };

const people = (count: number) => Array.from({ length: count }, (_, i) => String(i + 1));
/**
 * Ids count from '1', who is also the main one. `screen` is spread last, so a case can replace the
 * measured size alone, as the one with width 0 does.
 */
const stage = (count: number, screen = PHONE, view: Partial<CallView> = {}) => ({
  ids: people(count),
  mainId: '1',
  fullscreenId: null,
  isSharing: false,
  view: { callId: 'c', ...DEFAULT_CALL_VIEW, ...view },
  ...screen,
});
/**
 * Follows the map's order of insertion, so the strings in the table check the order too.
 */
const inSight = ({ places }: ReturnType<typeof arrange>) =>
  [...places].flatMap(([id, { isHidden }]) => (isHidden ? [] : id)).join(' ');

it.each([
  ['all who fit', stage(4), 'gallery', '1 2 3 4'],
  ['the speaker and a strip of the others', stage(5), 'speaker', '1 2 3 4 5'],
  ['the first page', stage(9, PHONE, { modePreference: 'gallery' }), 'gallery', '1 2 3 4'],
  ['the last page', stage(9, PHONE, { modePreference: 'gallery', page: 2 }), 'gallery', '9'],
  ['a large gallery', stage(16, TABLET), 'gallery', people(16).join(' ')],
  ['one over everybody', { ...stage(4), fullscreenId: '3' }, 'fullscreen', '3'],
  ['a strip beside a shared screen', { ...stage(4), isSharing: true }, 'screen_share', '1 2 3 4'],
  [
    'a shared screen alone',
    { ...stage(4, TABLET, { shareRailCollapsed: true }), isSharing: true },
    'screen_share',
    '',
  ],
  [
    'the others, when who filled the screen has left',
    { ...stage(2), fullscreenId: '3' },
    'gallery',
    '1 2',
  ],
  ['nothing before it has been measured', stage(2, { ...PHONE, width: 0 }), 'gallery', ''],
])('the stage shows %s', (_, scene, mode, shown) => {
  const arranged = arrange(scene);
  expect(arranged.mode).toBe(mode);
  expect(inSight(arranged)).toBe(shown);
});

it('the pages beside the shown one wait out of sight', () => {
  const { places } = arrange(stage(20, PHONE, { modePreference: 'gallery', page: 1 }));
  expect([...places.keys()]).toEqual(people(12));
});

// Below the page indicator the stage is 400 × 256. Three in a row would be (400 - 16) / 3 = 128
// wide, under the least 150, so the last page borrows three places of the full page's two by two.
it('nobody is left out on a last page that would like a wider stage', () => {
  const narrow = { width: 400, height: 300, expanded: false };
  const arranged = arrange(stage(7, narrow, { modePreference: 'gallery', page: 1 }));
  expect(inSight(arranged)).toBe('5 6 7');
});

// On the upright phone 640 - 79 - 8 leaves 553 for the speaker, and the thumbnails start two gaps
// lower, at 569. On its side, a strip below would leave only 133 of the height of 220, so the
// strip goes to the side.
it.each([
  ['below the speaker on a phone', PHONE, { width: 396, height: 553 }, { x: 0, y: 569 }],
  [
    'beside them on a phone on its side',
    PHONE_ON_ITS_SIDE,
    { width: 763, height: 220 },
    { x: 779, y: 0 },
  ],
  ['beside them on a tablet', TABLET, { width: 1128, height: 620 }, { x: 1144, y: 0 }],
])('the strip lies %s', (_, screen, main, first) => {
  const { places } = arrange(stage(8, screen, { modePreference: 'speaker' }));
  expect(places.get('1')).toMatchObject(main);
  expect(places.get('2')).toMatchObject({ ...first, width: 112, height: 63 });
});

/**
 * The user stands first, so the last case fails if the first card is simply taken.
 */
const shown = [
  { id: '1', isLocal: true },
  { id: '2', isLocal: false },
  { id: '3', isLocal: false },
];

it.each([
  ['whom the user has chosen', { preferred: '3', speaking: '2', previous: '1' }, '3'],
  [
    'who speaks, while the chosen one is away',
    { preferred: '9', speaking: '3', previous: '1' },
    '3',
  ],
  ['whoever was there before', { preferred: null, speaking: '9', previous: '3' }, '3'],
  ['somebody else than the user', { preferred: null, speaking: null, previous: null }, '2'],
])('the large tile belongs to %s', (_, candidates, id) =>
  expect(chooseMain({ shown, ...candidates })).toBe(id),
);
