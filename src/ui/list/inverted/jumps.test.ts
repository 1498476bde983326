import { Jumps } from './jumps';

afterEach(() => vi.unstubAllGlobals());

/** A list that scrolls where it is told, but for the first `deaf` times. `happen` is told of each frame. */
const listOf = (happen: (frame: number) => void = () => {}, deaf = 0) => {
  let frame = 0;
  vi.stubGlobal('requestAnimationFrame', (next: () => void) => {
    happen(++frame);
    setTimeout(next);
  });
  const told: number[] = [];
  const list = {
    offset: 0,
    height: 800,
    contentHeight: 9000,
    told,
    scrollTo(offset: number) {
      if (told.push(offset) > deaf) list.offset = offset;
    },
  };
  return list;
};

test('a list that moves to hold its rows in place is not pulled back', async () => {
  let goal = 1000;
  // Rows on the way turn out 300 higher: the list follows at once, their heights are told a frame later.
  const list = listOf((frame) => {
    if (frame === 2) list.offset = 1300;
    if (frame === 3) goal = 1300;
  });
  await new Jumps(list).go(
    () => goal,
    () => true,
    false,
  );
  expect(list.told).toEqual([1000, 1300]);
});

test('a list that did not follow is told again', async () => {
  const list = listOf(undefined, 1);
  await new Jumps(list).go(
    () => 1000,
    () => true,
    false,
  );
  expect(list.told).toEqual([1000, 1000]);
});

test('rows that a busy phone draws late are waited for', async () => {
  let [goal, isMeasured] = [1000, false];
  const list = listOf((frame) => {
    if (frame === 30) [goal, isMeasured] = [1400, true];
  });
  await new Jumps(list).go(
    () => goal,
    () => isMeasured,
    false,
  );
  expect(list.offset).toBe(1400);
});
