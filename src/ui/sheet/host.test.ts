/*
 * Checks the sheet host without any views: the tests show requests, then choose, cancel and settle
 * by hand, in place of presses and the end of the animation. `setUp` gives a fresh host and a log
 * that receives a request's name when its `onDismiss` runs, so that the order of the endings can
 * be compared. The table at the end checks `morphsInPlace` alone, as a plain function.
 */
import { createSheetHost, morphsInPlace, normalizeButtons } from './host';
import type { MenuPlace } from './menuGeometry';
import type { SheetAnchor } from './types';

const anchor: SheetAnchor = { x: 10, y: 20 };
const place: MenuPlace = {
  rect: { x: 10, y: 28, width: 208, height: 132 },
  placement: 'bottom-start',
};

/**
 * Without further fields `show` makes a notice: it has no anchor, and the default OK button has no
 * `onPress`. While another sheet is open and not closing, such a request waits instead of
 * replacing it.
 */
function setUp() {
  const host = createSheetHost();
  const log: string[] = [];
  const show = (name: string, request: Partial<Parameters<typeof host.show>[0]> = {}) =>
    host.show({
      title: name,
      buttons: normalizeButtons(),
      // Stands before the spread, so that a test can pass its own `onDismiss`, which then writes
      // nothing to the log.
      onDismiss: () => log.push(name),
      ...request,
    });
  return { host, log, show, title: () => host.getState().request?.title };
}

/**
 * The `onPress` is what makes it a question: it replaces an open sheet at once, and `dropQuestion`
 * closes it.
 */
const question = { buttons: [{ text: 'Да', onPress: () => {} }] };

describe('the end of a sheet', () => {
  it('is announced once, when the close animation has ended', () => {
    const { host, log, show, title } = setUp();
    show('a');
    const { session } = host.getState();
    host.cancel();
    host.cancel();
    expect([log, title()]).toEqual([[], 'a']);
    host.settle(session);
    // The session is still current, as only a new show changes it. Nothing is logged twice because
    // the request is null by now.
    host.settle(session);
    expect([log, title()]).toEqual([['a'], undefined]);
  });

  it('is announced when another sheet replaces it, and the late end of its closing is ignored', () => {
    const { host, log, show, title } = setUp();
    show('a');
    const { session } = host.getState();
    // `choose` marks a as closing before it runs the action, so b replaces it at once, although b
    // is a notice.
    host.choose(() => show('b'));
    expect(log).toEqual(['a']);
    // These carry a's number, 1, while b has begun session 2, so both calls are ignored.
    host.settle(session);
    host.cancel(session);
    expect([log, title(), host.getState().closing]).toEqual([['a'], 'b', false]);
    host.cancel();
    host.settle(host.getState().session);
    expect(log).toEqual(['a', 'b']);
  });

  it('may itself show a sheet, which stays', () => {
    const { host, log, show, title } = setUp();
    show('a', { onDismiss: () => show('c', question) });
    // The host stores b before it runs a's `onDismiss`. That shows c, which replaces b, so b is
    // logged and c is what stays.
    show('b', question);
    expect([log, title()]).toEqual([['b'], 'c']);
    host.cancel();
    host.settle(host.getState().session);
    expect(log).toEqual(['b', 'c']);
  });
});

it('runs one button for each sheet, however often one presses', () => {
  const { host, show } = setUp();
  const pressed: string[] = [];
  show('a', { buttons: [{ text: 'Отмена', style: 'cancel', onPress: () => pressed.push('no') }] });
  host.choose(() => pressed.push('yes'));
  host.choose(() => pressed.push('again'));
  // The sheet is closing already, so its cancel action doesn't run either.
  host.cancel();
  expect(pressed).toEqual(['yes']);
  show('b', { buttons: [{ text: 'Нет', style: 'cancel', onPress: () => pressed.push('no') }] });
  host.cancel();
  expect(pressed).toEqual(['yes', 'no']);
});

it('drops a question about what is gone, but nothing that only tells of it', () => {
  const { host, show } = setUp();
  show('Удалить чат?', question);
  host.dropQuestion();
  expect(host.getState().closing).toBe(true);
  // The question is still closing, so the notice takes its place without waiting and `closing` is
  // false again.
  show('Чат удалён');
  host.dropQuestion();
  expect(host.getState().closing).toBe(false);
});

it('lets a late notice wait until the open question has been answered', () => {
  const { host, log, show, title } = setUp();
  // Both steps are needed: `cancel` only marks the sheet as closing, and `settle` removes it and
  // shows the first one waiting.
  const end = () => {
    host.cancel();
    host.settle(host.getState().session);
  };
  show('a', question);
  show('b');
  show('c');
  expect([log, title()]).toEqual([[], 'a']);
  end();
  expect([log, title()]).toEqual([['a'], 'b']);
  end();
  end();
  expect([log, title()]).toEqual([['a', 'b', 'c'], undefined]);

  show('a', question);
  // It waits behind the question. `dismiss` empties the queue, so `settle` finds nothing to show
  // next.
  show('of the last user');
  host.dismiss();
  host.settle(host.getState().session);
  expect(title()).toBeUndefined();
});

describe('a menu that follows another at the same anchor', () => {
  it('takes over its place, and so does the next', () => {
    const { host, show } = setUp();
    show('menu', { anchor });
    host.placedAt(place);
    const { layoutKey } = host.getState();
    // The anchor is a copy, because anchors are compared by their numbers and not by identity.
    host.choose(() => show('confirm', { anchor: { ...anchor } }));
    // No `placedAt` comes in between: the host keeps the place for as long as one menu takes it
    // over from another.
    host.choose(() => show('failed', { anchor }));
    expect(host.getState()).toMatchObject({ layoutKey, request: { pinAt: place } });
    show('elsewhere', { anchor: { x: 11, y: 20 } });
    expect(host.getState()).toMatchObject({
      layoutKey: layoutKey + 1,
      request: { pinAt: undefined },
    });
  });

  it('opens anew when the first has no place yet, or only an old one', () => {
    const { host, show } = setUp();
    show('old', { anchor });
    host.placedAt(place);
    // The anchor differs, so the old place is forgotten. The next menu does match this one's
    // anchor, but there is no place to take over.
    show('menu', { anchor: { x: 90, y: 20 } });
    show('confirm', { anchor: { x: 90, y: 20 } });
    expect(host.getState().request?.pinAt).toBeUndefined();
  });

  it.each([
    ['same point', true, anchor, { ...anchor, width: 0 }, false, true],
    ['nothing on screen', false, anchor, anchor, false, false],
    ['no anchor', true, undefined, undefined, false, false],
    ['reactions', true, anchor, anchor, true, false],
    [
      'another bubble',
      true,
      { ...anchor, avoid: { x: 1, y: 1, width: 5, height: 5 } },
      { ...anchor, avoid: { x: 1, y: 2, width: 5, height: 5 } },
      false,
      false,
    ],
  ])('%s', (_, mounted, prevAnchor, nextAnchor, nextHasReactions, morphs) => {
    // A missing width counts as 0, which makes the first pair the same point. The two bubbles
    // differ only in the y of `avoid`, 1 against 2.
    expect(morphsInPlace({ mounted, prevAnchor, nextAnchor, nextHasReactions })).toBe(morphs);
  });
});
