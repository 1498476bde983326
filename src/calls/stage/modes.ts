import type { ThemeTokens } from '@/ui/theme';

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
  /** Somebody was opened full screen and is still shown. */
  fullscreen: boolean;
  screenShare: boolean;
  screenShareAutoSwitch: boolean;
  /** Not everybody fits on one page of the gallery. */
  overflowing: boolean;
}

export const resolveCallMode = ({
  preference,
  hasPin,
  fullscreen,
  screenShare,
  screenShareAutoSwitch,
  overflowing,
}: Situation): CallMode => {
  if (fullscreen) return 'fullscreen';
  if (screenShare && (screenShareAutoSwitch || preference === 'screen_share')) {
    return 'screen_share';
  }
  if (preference === 'gallery' || preference === 'speaker') return preference;
  if (preference === 'pinned' && hasPin) return preference;
  return overflowing ? 'speaker' : 'gallery';
};

export const availableModes = ({
  hasPin,
  screenShare,
}: Pick<Situation, 'hasPin' | 'screenShare'>) => {
  const modes: CallModePreference[] = ['gallery', 'speaker'];
  if (hasPin) modes.push('pinned');
  if (screenShare) modes.push('screen_share');
  return modes;
};

/** Of the bar with the name and the state of the call, while text has its usual size. */
export const TOP_BAR_HEIGHT = 40;

interface Chrome {
  safeTop?: number;
  safeBottom?: number;
  topBarHeight?: number;
  controlsHeight?: number;
  /** Of the top bar and the controls from the safe area. */
  offset?: number;
  /** Between the stage and the controls. */
  gap?: number;
}

/** A measure that hasn't been taken yet counts as nothing. */
const sum = (...parts: (number | undefined)[]) =>
  parts.reduce<number>(
    (total, part = 0) => (part > 0 && Number.isFinite(part) ? total + part : total),
    0,
  );

/** How far a stage keeps clear of what lies above and below it. */
export const stageChromePadding = (chrome: Chrome) => ({
  top: sum(chrome.safeTop, chrome.offset, chrome.topBarHeight),
  bottom: sum(chrome.safeBottom, chrome.offset, chrome.controlsHeight, chrome.gap),
});

export const chromePadding = (
  insets: { top: number; bottom: number },
  { space }: Pick<ThemeTokens, 'space'>,
  controlsHeight: number,
  topBarHeight = TOP_BAR_HEIGHT,
) => {
  const { top, bottom } = stageChromePadding({
    safeTop: insets.top,
    safeBottom: insets.bottom,
    topBarHeight,
    controlsHeight,
    offset: space.xl,
    gap: space.md,
  });
  return { paddingTop: top, paddingBottom: bottom };
};

/** The phone draws pictures outside the order of the other views: the small window's goes on top. */
export const videoLayerZOrder = (slot: CallSlot) => (slot === 'window' ? 1 : 0);
