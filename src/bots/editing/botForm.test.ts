import { canSaveName, changedTexts, newForm, withConfirmed } from './botForm';

const saved = {
  name: 'Эхо',
  handle: 'echo_bot',
  avatar: '',
  about: 'Повторяет',
  description: 'Скажите что-нибудь',
  privacy: true,
};
const form = (entered: Partial<typeof saved> = {}) => ({
  saved,
  entered: { ...newForm(saved).entered, ...entered },
});

test.each([
  [{}, null],
  [{ about: ' Повторяет ' }, null],
  [{ about: ' Всё повторяет ' }, { about: 'Всё повторяет' }],
  [
    { about: '', description: 'Да' },
    { about: '', description: 'Да' },
  ],
  [{ about: 'Да', description: 'о'.repeat(513) }, null],
  [{ about: 'о'.repeat(120) + ' ' }, null],
])('of %j only what is new is saved', (entered, texts) => {
  expect(changedTexts(form(entered))).toEqual(texts);
});

test.each([
  ['  ', false],
  [' Эхо ', false],
  ['Э'.repeat(64) + ' ', true],
  ['Э'.repeat(65), false],
])('"%s" can be saved as the name: %s', (name, can) => {
  expect(canSaveName(form({ name }))).toBe(can);
});

test('what the server says takes the place of texts that nobody has touched', () => {
  const facts = { ...saved, name: 'Попугай', about: 'Болтает' };
  const { saved: now, entered } = withConfirmed(form({ about: 'Мой', name: 'Эхо ' }), facts);
  expect(now).toEqual(facts);
  expect(entered).toMatchObject({ name: 'Попугай', about: 'Мой' });
});
