/*
 * Runs `followLayout` through sequences of window and user events and checks what it moves at each
 * step. The helper plays the caller: it feeds the returned memory into the next step and applies
 * each move to the selection. Each row of the table gives a name, whether the window starts wide,
 * and the steps paired with the expected move, or null for none.
 */
import type { PaneSelection } from '@/navigation/types';

import { followLayout, type Situation } from './followLayout';

const chat: PaneSelection = { kind: 'chat', chatId: 9, chatType: 'group' };
/**
 * `backTo` can't be read from the url `/user/5`, so getting it back proves that the parked
 * selection was returned rather than one rebuilt from the address.
 */
const profile: PaneSelection = { kind: 'user', userId: 5, backTo: chat };

/** Goes through what the window and the user do, and tells what was moved where. */
const moves = (start: { expanded: boolean }, steps: (Partial<Situation> & { url: string })[]) => {
  let memory = { wasExpanded: start.expanded, parked: null, wasShown: false } as Parameters<
    typeof followLayout
  >[0];
  let situation = { ...start, selected: null } as Situation;
  return steps.map((step) => {
    // A step names only what changes and the rest carries over, except `areTabsOnTop`, which is
    // worked out anew from the url unless the step gives it.
    situation = { ...situation, areTabsOnTop: step.url === '/', ...step };
    const next = followLayout(memory, situation);
    ({ memory } = next);
    // The one who asks carries it out.
    if (next.move) situation.selected = next.move.to === 'pane' ? next.move.selection : null;
    if (next.move?.to === 'pane') return next.move.selection;
    return next.move ? next.move.address : null;
  });
};

const chatScreen = { pathname: '/(app)/chat/[type]/[id]', params: { type: 'group', id: '9' } };
const profileScreen = { pathname: '/(app)/user/[id]', params: { id: '5' } };

// In the third case `/user/5` marks the parked profile as shown; the step back to `/` drops it
// before the widening is handled, so nothing returns to the pane.
test.each([
  [
    'what the pane shows becomes a screen, and comes back as it was',
    true,
    [
      [{ url: '/', selected: profile }, null],
      [{ url: '/', expanded: false }, profileScreen],
      [{ url: '/' }, null],
      [{ url: '/user/5' }, null],
      [{ url: '/user/5', expanded: true }, profile],
      [{ url: '/' }, null],
    ],
  ],
  [
    'what the user has left meanwhile stays closed',
    true,
    [
      [{ url: '/', selected: profile, expanded: false }, profileScreen],
      [{ url: '/user/5' }, null],
      [{ url: '/' }, null],
      [{ url: '/', expanded: true }, null],
    ],
  ],
  [
    'or leaves in the moment that the window widens',
    true,
    [
      [{ url: '/', selected: profile, expanded: false }, profileScreen],
      [{ url: '/user/5' }, null],
      [{ url: '/', expanded: true }, null],
    ],
  ],
  [
    'a chat opened on the narrow layout moves into the pane',
    false,
    [
      [{ url: '/chat/group/9' }, null],
      [{ url: '/chat/group/9', expanded: true }, { ...chat }],
      [{ url: '/' }, null],
    ],
  ],
  [
    'another screen stays where it is',
    false,
    [
      [{ url: '/user/5' }, null],
      [{ url: '/user/5', expanded: true }, null],
    ],
  ],
  [
    'under a screen that covers the tabs the selection waits',
    true,
    [
      [{ url: '/forward', selected: chat, expanded: false }, null],
      [{ url: '/' }, chatScreen],
    ],
  ],
] as const)('%s', (_, expanded, steps) => {
  // The cast lets the readonly tuples of `as const` through as steps.
  expect(moves({ expanded }, steps.map(([step]) => step) as never)).toEqual(
    steps.map(([, move]) => move),
  );
});
