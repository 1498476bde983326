/** What a group call's stage shows, and where. */
import type { Size } from '@/lib/geometry';

import { CALL_LAYOUT_COMPACT, CALL_LAYOUT_EXPANDED, computeCallLayout } from './layout';
import { PAGE_INDICATOR_HEIGHT, resolvePaging, type CallPaging } from './paging';
import {
  galleryPlaces,
  hideAll,
  sharePlaces,
  speakerPlaces,
  STRIP_GAP,
  type Places,
  type Strip,
} from './places';
import { resolveCallMode, type CallMode } from '../../stage/modes';
import type { CallView } from '../../types';

interface Scene {
  /** Of those shown, in their order. */
  ids: string[];
  mainId: string | null;
  /**
   * Has an effect only while this id is among `ids`.
   */
  fullscreenId: string | null;
  isSharing: boolean;
  view: CallView;
  width: number;
  height: number;
  expanded: boolean;
}

interface Arrangement {
  mode: CallMode;
  places: Places;
  /** Only in a gallery that doesn't fit on one page. */
  paging: (CallPaging & { pageSize: number }) | null;
  /**
   * Null in a gallery, under a fullscreen tile, and when the strip beside a shared screen is
   * folded on an expanded stage.
   */
  strip: Strip | null;
  /** Where a shared screen lies. */
  screen?: Size;
}

const NOBODY: Places = new Map();

const layoutOf = (expanded: boolean) => (expanded ? CALL_LAYOUT_EXPANDED : CALL_LAYOUT_COMPACT);

/**
 * `isPaged` comes from the caller, measured on the whole stage: the footer's height depends on it,
 * so it can't be decided here after the footer is taken off.
 */
const arrangeGallery = (scene: Scene, isPaged: boolean): Omit<Arrangement, 'mode'> => {
  const { ids, view, width, expanded } = scene;
  const config = layoutOf(expanded);
  const footer = isPaged ? PAGE_INDICATOR_HEIGHT + STRIP_GAP : 0;
  const size = { width, height: Math.max(0, scene.height - footer) };
  // An unmeasured stage gives a page size of 0, from which paging and places both come out empty.
  const { pageSize } = computeCallLayout({ ...size, count: ids.length }, config);
  // The page is brought into range before places are made. With nine people, four to a page, a
  // remembered page 7 becomes 2 and shows the ninth instead of nothing.
  const paging = resolvePaging({ ids, pageSize, page: isPaged ? view.page : 0 });
  const places = galleryPlaces(ids, { page: paging.page, pageSize }, size, config);
  return { places, paging: isPaged ? { ...paging, pageSize } : null, strip: null };
};

const arrangeMode = (mode: CallMode, scene: Scene, isPaged: boolean): Omit<Arrangement, 'mode'> => {
  const { ids, mainId, view, width, height, expanded } = scene;
  const size = { width, height };
  if (mode === 'gallery') return arrangeGallery(scene, isPaged);
  if (mode === 'screen_share') {
    const isFolded = view.shareRailCollapsed;
    return { ...sharePlaces(ids, size, { expanded, isFolded }), paging: null };
  }
  // Only the speaker mode needs a main participant; the two modes above place people without one.
  if (mainId === null) return { places: NOBODY, paging: null, strip: null };
  return { ...speakerPlaces(ids, mainId, size, expanded), paging: null };
};

/** What lies below stays where it is. */
const coverAll = (places: Places, id: string, { width, height }: Scene): Places =>
  hideAll(places).set(id, { kind: 'large', x: 0, y: 0, width, height });

/**
 * The order matters: whether people overflow helps to choose the mode, the mode gives the places,
 * and a fullscreen tile is laid over those last.
 */
export const arrange = (scene: Scene): Arrangement => {
  const { ids, fullscreenId, view, width, height, expanded } = scene;
  const { pinnedParticipantId: pinned, modePreference, screenShareAutoSwitch } = view;
  const { paged } = computeCallLayout({ width, height, count: ids.length }, layoutOf(expanded));
  // A pin counts only while the pinned one is among `ids`, so a pin left behind by somebody who
  // has gone doesn't affect the mode.
  const mode = resolveCallMode({
    preference: modePreference,
    hasPin: pinned !== null && ids.includes(pinned),
    screenShare: scene.isSharing,
    screenShareAutoSwitch,
    overflowing: paged,
  });
  // Worked out even when one tile will cover everything, because the hidden tiles keep these
  // places underneath.
  const arranged = arrangeMode(mode, scene, paged);
  if (fullscreenId === null || !ids.includes(fullscreenId)) return { mode, ...arranged };
  const places = coverAll(arranged.places, fullscreenId, scene);
  return { mode: 'fullscreen', places, paging: null, strip: null };
};

interface Candidates {
  shown: readonly { id: string; isLocal: boolean }[];
  /** Whom the user or a moderator has chosen. */
  preferred: string | null;
  speaking: string | null;
  previous: string | null;
}

/** Who gets the large tile. */
export const chooseMain = ({ shown, preferred, speaking, previous }: Candidates) => {
  // Null and the id of somebody who has left match no card, so the search moves on to the next
  // candidate.
  const isShown = (id: string | null) => shown.some((card) => card.id === id);
  const chosen = [preferred, speaking, previous].find(isShown);
  // With nobody chosen, the first who isn't the user; the user only when alone; null when there
  // are no cards.
  return chosen ?? (shown.find(({ isLocal }) => !isLocal) ?? shown.at(0))?.id ?? null;
};
