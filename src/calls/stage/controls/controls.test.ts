/*
 * Checks the row of call buttons in three steps: how many fit a width, which ones a call offers,
 * and which leave for the menu when room is short.
 */
import { controlCapacity, controlInventory, resolveControlRow, type ControlId } from './controls';

// One control needs 16 + 56 + 16 = 88 points, and each further one 56 + 16 = 72. So 390 holds
// five, and 448 is exactly enough for six.
test.each([
  [NaN, 0],
  [-5, 0],
  [87, 0],
  [88, 1],
  [360, 4],
  [390, 5],
  [430, 5],
  [448, 6],
  [600, 8],
])('a row of %d points has room for %d controls', (width, capacity) => {
  expect(controlCapacity(width)).toBe(capacity);
});

const PHONE = { isVideo: true, isGroup: false, expanded: false };
const TABLET = { ...PHONE, isGroup: true, expanded: true };

test.each([
  ['two people on a phone', PHONE, 'mic camera flip chat speaker end'],
  ['the same without pictures', { ...PHONE, isVideo: false }, 'mic camera chat speaker end'],
  [
    'a group on a tablet',
    { ...TABLET, canShareScreen: true },
    'mic camera flip mode participants share chat speaker minimize end',
  ],
])('%s are offered the controls of their call, in order', (_, call, ids) => {
  expect(controlInventory(call).join(' ')).toBe(ids);
});

const VIDEO = controlInventory(PHONE);
const GROUP = controlInventory(TABLET);

// At 390 there is room for five, one of them for the menu button, so two of the six leave: flip,
// then chat. The menu lists them in the order of `ids`, not in the order of leaving.
test.each<[number, ControlId[], boolean, string, string]>([
  [390, VIDEO, true, 'mic camera speaker end', 'flip chat'],
  [448, VIDEO, false, 'mic camera flip chat speaker end', ''],
  [448, VIDEO, true, 'mic camera chat speaker end', 'flip'],
  [320, VIDEO, true, 'mic camera end', 'flip chat speaker'],
  // However narrow: one can always be silent, and leave.
  [200, VIDEO, true, 'mic end', 'camera flip chat speaker'],
  [600, GROUP, true, 'mic camera mode participants chat speaker end', 'flip minimize'],
])('in %d points, of %j (menu: %s) stay %s', (width, ids, alwaysShowMenu, row, menu) => {
  const resolved = resolveControlRow({ ids, width, alwaysShowMenu });
  expect([resolved.row.join(' '), resolved.menu.join(' ')]).toEqual([row, menu]);
});
