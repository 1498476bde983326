import {
  dueForRepair,
  INITIAL_PUBLISH_WATCH,
  observePublish,
  publishNotice,
  type PublishWatchState,
} from './publishWatch';

/** Looks every two seconds; a minus is a microphone that is off. */
const watch = (...bytes: (number | `-${number}`)[]) =>
  bytes.reduce<PublishWatchState[]>((states, sent, look) => {
    const sample = {
      bytesSent: Math.abs(Number(sent)),
      publishing: typeof sent === 'number',
      at: 2000 * (look + 1),
    };
    return [...states, observePublish(states.at(-1) ?? INITIAL_PUBLISH_WATCH, sample)];
  }, []);

test.each<[string, Parameters<typeof watch>, string]>([
  ['nothing has ever been sent', [0, 0, 0, 0, 0], 'unknown unknown unknown unknown unknown'],
  ['bytes stand still', [0, 9, 9, 9, 9, 9], 'unknown sending sending sending stalled stalled'],
  ['and rise again', [0, 9, 9, 9, 9, 12], 'unknown sending sending sending stalled sending'],
  ['silence on purpose', [0, 9, '-9', '-9', '-9', '-9'], 'unknown sending idle idle idle idle'],
  ['the camera alone', [0, 9, '-20', '-30', '-30'], 'unknown sending idle idle idle'],
  ['after silence', [0, 9, '-9', 9, 9, 9], 'unknown sending idle sending sending stalled'],
  ['a track published anew', [0, 9, 9, 9, 9, 2], 'unknown sending sending sending stalled unknown'],
])('%s', (_, bytes, health) =>
  expect(
    watch(...bytes)
      .map((state) => state.health)
      .join(' '),
  ).toBe(health),
);

test('a stall is told and repaired, at most every 15 seconds, but not while the room is away', () => {
  const state = watch(0, 9, 9, 9, 9).at(-1)!;
  const due = (at: number, lastRepairAt: number | null, reconnecting = false) =>
    dueForRepair({ state, at, lastRepairAt, reconnecting });
  expect([due(0, null), due(14_999, 0), due(15_000, 0)]).toEqual([true, false, true]);
  expect(due(0, null, true)).toBe(false);
  expect(publishNotice(state, false)).toBe('Вас не слышно — восстанавливаем связь');
  expect(publishNotice(state, true)).toBe('Переподключаемся…');
  expect(publishNotice(INITIAL_PUBLISH_WATCH, false)).toBeNull();
});
