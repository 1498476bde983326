import type { CallModePreference } from '../types';

/** How a group call is shown. */
export type CallMode = CallModePreference | 'fullscreen';

/** Where a picture of a call between two lies: over the whole screen, or in the small window above it. */
export type CallSlot = 'main' | 'window';

export const CALL_MODE_LABEL: Record<CallMode, string> = {
  gallery: 'Галерея',
  speaker: 'Активный спикер',
  pinned: 'Закреплённый',
  screen_share: 'Демонстрация',
  fullscreen: 'Полноэкранный',
};

interface Situation {
  /** null: the mode follows what happens in the call. */
  preference: CallModePreference | null;
  /** Somebody is pinned and still shown. */
  hasPin: boolean;
  screenShare: boolean;
  screenShareAutoSwitch: boolean;
  /** Not everybody fits on one page of the gallery. */
  overflowing: boolean;
}

export const resolveCallMode = ({
  preference,
  hasPin,
  screenShare,
  screenShareAutoSwitch,
  overflowing,
}: Situation): CallModePreference => {
  if (screenShare && (screenShareAutoSwitch || preference === 'screen_share')) {
    return 'screen_share';
  }
  if (preference === 'gallery' || preference === 'speaker') return preference;
  if (preference === 'pinned' && hasPin) return preference;
  return overflowing ? 'speaker' : 'gallery';
};

/** What the user can choose. A shared screen comes by itself. */
export const availableModes = (hasPin: boolean): CallModePreference[] => [
  'gallery',
  'speaker',
  ...(hasPin ? (['pinned'] as const) : []),
];

/** The phone draws pictures outside the order of the other views: the small window's goes on top. */
export const videoLayerZOrder = (slot: CallSlot) => (slot === 'window' ? 1 : 0);
