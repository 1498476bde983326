// @vitest-environment jsdom
import { hasInlineKeyboard, normalizeInlineKeyboard } from './keyboard';
import { inFlightButton, subscribeFlight, pressButton } from './pressButton';
import { signedIn } from '../../../test/signedIn';

/**
 * The text doubles as the callback data, so a button made here counts as one that works unless the
 * text is empty.
 */
const button = (text: string) => ({ text, callbackData: text });
const buttons = (...texts: string[]) => texts.map(button);
const row = (count: number) => buttons(...Array.from({ length: count }, (_, i) => `${i + 1}`));

// The last column has one string for each row drawn, with its button texts joined. Of twelve
// buttons three are dropped, and the nine left are cut to '12345678', so dropping has to come
// before cutting. Likewise the empty row goes first: of the nine left, 0 and 2 to 8 are kept.
test.each<[string, unknown, string[]]>([
  ['ten buttons in a row', [row(10)], ['12345678']],
  [
    'twelve, the first three without a meaning',
    [[null, { text: 'x' }, { text: '', callbackData: 'x' }, ...row(9)]],
    ['12345678'],
  ],
  [
    'ten rows, the second empty',
    [...'0123456789'].map((text) => (text === '1' ? [] : [button(text)])),
    [...'02345678'],
  ],
  ['no list', { 0: row(1) }, []],
  ['rows without a button that works', [[{ text: 'a', callbackData: '' }], 'ab', null], []],
])('a keyboard of %s', (_, keyboard, shown) => {
  const rows = normalizeInlineKeyboard(keyboard);
  expect(rows.map((drawn) => drawn.map(({ text }) => text).join(''))).toEqual(shown);
  expect(hasInlineKeyboard(keyboard)).toBe(shown.length > 0);
});

describe('a press', () => {
  let app: Awaited<ReturnType<typeof signedIn>>;
  let messageId: number;
  // One session serves all the presses below, so each must leave its message free: with a button
  // still waiting, the next press would give null without asking the server.
  beforeAll(async () => {
    app = await signedIn(1);
    messageId = [...app.server.world.messages.values()].find((m) => m.inlineKeyboard)!.id;
  });
  afterAll(() => app.close());

  const press = (callbackData: string, position = { row: 0, col: 1 }) =>
    app.dispatch(pressButton(messageId, callbackData, position));

  test('keeps the other buttons of its message waiting until the bot has answered', async () => {
    const changed = vi.fn();
    const stop = subscribeFlight(changed);
    // Not awaited on purpose. The thunk notes the position before its first await, so it can be
    // read on the next line.
    const answer = press('basil:later');
    expect(inFlightButton(messageId)).toEqual({ row: 0, col: 1 });
    expect(await press('basil:photo', { row: 1, col: 0 })).toBeNull();
    expect(await answer).toBe('Напомню завтра утром');
    expect(inFlightButton(messageId)).toBeUndefined();
    // Once for the start and once for the end; the press that was turned away tells nobody.
    expect(changed).toHaveBeenCalledTimes(2);
    stop();
    expect(app.sent('botCallback')).toEqual([{ messageId, callbackData: 'basil:later' }]);
  });

  // A toast wins over the text for the code, and an empty one counts as none. 'toString' gets the
  // general text because only the table's own keys are looked up, not what objects inherit. A
  // status of 0 is no confirmation and no known code.
  test.each([
    [{ status: true, toast: '' }, null],
    [{ status: false, errors: ['RATE_LIMITED'] }, 'Слишком часто, попробуйте позже'],
    [{ status: false, errors: ['RATE_LIMITED'], toast: 'Отдохните' }, 'Отдохните'],
    [{ status: false, errors: ['FORBIDDEN'] }, 'Недостаточно прав'],
    [{ status: false, errors: ['CALLBACK_NOT_FOUND'] }, null],
    [{ errors: ['toString'] }, 'Не удалось выполнить действие'],
    [{ status: 0 }, 'Не удалось выполнить действие'],
  ])('answered with %j tells %j', async (reply, notice) => {
    app.server.faults.answerNext('botCallback', reply);
    expect(await press('basil:photo')).toBe(notice);
  });

  test('without an answer frees the buttons and says so', async () => {
    // The lost answer has to end in a result, not in a rejection, or the button would never be
    // freed.
    app.loseAnswer('botCallback');
    expect(await press('basil:photo')).toBe('Не удалось выполнить действие');
    expect(inFlightButton(messageId)).toBeUndefined();
  });
});
