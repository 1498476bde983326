/*
 * Checks which entered texts may be sent and when a name may be saved.
 */
import { canSaveName, changedTexts } from './botForm';

test.each([
  [{}, {}, null],
  [{ name: 'Эхо' }, {}, null],
  [{ about: '' }, {}, { about: '' }],
  [{ about: 'Да' }, { description: 'о'.repeat(513) }, null],
  [{ about: 'о'.repeat(120) }, { about: 'о'.repeat(120) + ' ' }, null],
])(
  'of the changes %j what is no name is saved, unless it is too long',
  (changes, entered, texts) => {
    expect(changedTexts(changes, { about: '', description: '', ...entered })).toEqual(texts);
  },
);

// Length counts after trimming: 64 letters and a space pass, 65 letters don't. " Эхо " equals the
// saved name once trimmed.
test.each([
  ['  ', false],
  [' Эхо ', false],
  ['Э'.repeat(64) + ' ', true],
  ['Э'.repeat(65), false],
])('"%s" can be saved as the name: %s', (name, can) => {
  expect(canSaveName(name, { name: 'Эхо' })).toBe(can);
});
