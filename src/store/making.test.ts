/*
 * Checks that `make` doesn't send a thing twice when its answer is lost. `send` plays the attempt,
 * which goes unheard unless a test says otherwise, and `search` the look for what was made. All
 * presses share one key, so what one leaves unsure is there for the next until `forgetMakings`
 * clears it.
 */
import type { Brought } from './change';
import { forgetMakings, make } from './making';
import { createStore } from './store';

interface Key {
  code: string;
}

const { dispatch } = createStore();
const outcome = { refused: false, errors: [], retryable: true, decided: false, raw: 0, fields: {} };
const lost = { ...outcome, ok: false, unheard: true, code: 'NETWORK' } as const;
const send = vi.fn(async (): Promise<Brought<Key>> => lost);
const search = vi.fn<() => Promise<Key | null | undefined>>();
const press = () => dispatch(make('key', send, () => search));

beforeEach(() => {
  forgetMakings();
  vi.clearAllMocks();
});

test('what was made without an answer is found, at the latest by the next press', async () => {
  search.mockResolvedValueOnce({ code: 'a' });
  expect(await press()).toMatchObject({ ok: true, code: 'a' });

  // The line stays away.
  search.mockResolvedValue(undefined);
  expect(await press()).toMatchObject({ ok: false, code: 'NETWORK' });
  expect(await press()).toMatchObject({ ok: false, code: 'NETWORK' });
  search.mockResolvedValueOnce({ code: 'b' });
  expect(await press()).toMatchObject({ ok: true, code: 'b' });
  // Of the four presses only the first two sent anything. The third and fourth began with the
  // search left over from the second.
  expect(send).toHaveBeenCalledTimes(2);
});

test('whoever tries the same again meanwhile makes nothing more', async () => {
  const made = { ...outcome, ok: true, unheard: false, code: 'a' } as const;
  send.mockImplementationOnce(() => new Promise((answer) => setTimeout(answer, 10, made)));
  expect(await Promise.all([press(), press()])).toMatchObject([{ code: 'a' }, { code: 'a' }]);
  expect(send).toHaveBeenCalledOnce();
});

test('what was never made is sent again, and so is everything after a logout', async () => {
  // In order: the first press learns nothing, the second hears null, so nothing was made and it
  // sends again, and its own search then learns nothing. Without `forgetMakings` the third press
  // would only search, and the count would stay at 2.
  search.mockResolvedValueOnce(undefined).mockResolvedValueOnce(null).mockResolvedValue(undefined);
  await press();
  await press();
  expect(send).toHaveBeenCalledTimes(2);
  forgetMakings();
  await press();
  expect(send).toHaveBeenCalledTimes(3);
});
