import { createListeners } from '@/lib/listeners';

import type { MenuPlace } from './menuGeometry';
import type { ActionSheetButton, SheetAnchor, SheetRequest } from './types';

export const normalizeButtons = (
  buttons?: readonly ActionSheetButton[],
): readonly ActionSheetButton[] => (buttons?.length ? buttons : [{ text: 'OK', style: 'cancel' }]);

function sameAnchorPoint(a?: SheetAnchor, b?: SheetAnchor) {
  if (!a || !b) return false;
  const numbers = ({ x, y, width = 0, height = 0, avoid }: SheetAnchor) => [
    x,
    y,
    width,
    height,
    avoid?.x ?? 0,
    avoid?.y ?? 0,
  ];
  const other = numbers(b);
  return numbers(a).every((value, i) => value === other[i]);
}

/** Whether the next menu takes over the place of the one on screen instead of opening anew. */
export const morphsInPlace = ({
  mounted,
  prevAnchor,
  nextAnchor,
  nextHasReactions,
}: {
  mounted: boolean;
  prevAnchor?: SheetAnchor;
  nextAnchor?: SheetAnchor;
  nextHasReactions: boolean;
}) => mounted && !nextHasReactions && sameAnchorPoint(prevAnchor, nextAnchor);

/** It only tells something, so that nobody need see it at once. */
const isNotice = ({ anchor, buttons, reactions }: SheetRequest) =>
  !anchor && !reactions && buttons.every(({ onPress }) => !onPress);

/** Numbers the shows, so that what ends late (an animation, a drag) can tell that it is too late. */
function createSheetSession() {
  let session = 0;
  return {
    begin: () => ++session,
    current: () => session,
    isCurrent: (number: number) => number === session,
  };
}

export interface SheetState {
  /** What is on screen, also while it closes. */
  request: SheetRequest | null;
  closing: boolean;
  session: number;
  /** The sheet's views are made anew when it changes, and so measured afresh. */
  layoutKey: number;
}

export type SheetHost = ReturnType<typeof createSheetHost>;

/** Whoever shows buttons or reactions: it runs what was chosen. */
export type ChoiceHost = Pick<SheetHost, 'choose'>;

/**
 * Which sheet is shown. A request leaves the state once, by `settle` or by the next `show`, and
 * that is when its `onDismiss` runs. A late notice takes nobody's question away: it waits for its end.
 */
export function createSheetHost() {
  const sessions = createSheetSession();
  const { subscribe, tell } = createListeners();
  let state: SheetState = { request: null, closing: false, session: 0, layoutKey: 0 };
  let placed: MenuPlace | undefined;
  let waiting: SheetRequest[] = [];

  function update(change: Partial<SheetState>) {
    state = { ...state, ...change };
    tell();
  }

  function close() {
    if (!state.request || state.closing) return false;
    update({ closing: true });
    return true;
  }

  function show(request: SheetRequest) {
    const replaced = state.request;
    if (replaced && !state.closing && isNotice(request)) {
      waiting.push(request);
      return;
    }
    const morphs = morphsInPlace({
      mounted: replaced !== null,
      prevAnchor: replaced?.anchor,
      nextAnchor: request.anchor,
      nextHasReactions: !!request.reactions?.items.length,
    });
    const pinAt = morphs ? placed : undefined;
    if (!pinAt) placed = undefined;
    update({
      request: { ...request, pinAt },
      closing: false,
      session: sessions.begin(),
      layoutKey: state.layoutKey + (pinAt ? 0 : 1),
    });
    replaced?.onDismiss?.();
  }

  return {
    getState: () => state,
    subscribe,
    show,

    /** Remembers where a menu opened, for one that takes over its place. */
    placedAt(place: MenuPlace) {
      placed = place;
    },

    /** Starts to close, then runs the action. Does nothing when the sheet is closing already. */
    choose(action?: () => void) {
      if (close()) action?.();
    },

    cancel(session = state.session) {
      if (!sessions.isCurrent(session)) return;
      const button = state.request?.buttons.find(({ style }) => style === 'cancel');
      if (close()) button?.onPress?.();
    },

    /** Closes whatever is open; nothing counts as chosen. */
    dismiss() {
      waiting = [];
      close();
    },

    /** Closes a menu or question about what is gone; what only tells something stays. */
    dropQuestion() {
      if (state.request && !isNotice(state.request)) close();
    },

    /** The close animation has ended. */
    settle(session: number) {
      if (!sessions.isCurrent(session)) return;
      const closed = state.request;
      update({ request: null, closing: false });
      closed?.onDismiss?.();
      const next = waiting.shift();
      if (next) show(next);
    },
  };
}
