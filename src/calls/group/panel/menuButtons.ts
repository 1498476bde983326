/*
 * Turns plain facts about a participant into the buttons of their menu, without dispatching or
 * opening anything itself. The facts decide which entries appear and which of two texts a toggle
 * carries, and each press calls one of the given actions.
 */
import type { ActionSheetButton } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';

import type { CallView } from '../../types';
import { canModerate, mayActOn, mayAskToUnmute, type CallRightsContext } from '../people/ranks';

interface MenuFacts {
  /** Of whom the menu is. */
  target: number;
  /**
   * While this is null, every entry that needs a rank is left out, but the target still counts as
   * somebody else, so profile, message and report remain.
   */
  ownUserId: number | null;
  rights: CallRightsContext;
  spotlightUserId: number | null;
  view: Pick<CallView, 'pinnedParticipantId' | 'hiddenSelf' | 'hiddenVideoIds'>;
}

/**
 * The booleans tell the state wanted after the press, not the present one. toggleVideo gets none,
 * so its receiver has to know the present state.
 */
interface MenuActions {
  pin: (isPinned: boolean) => void;
  showFullScreen: () => void;
  hideSelf: (isHidden: boolean) => void;
  toggleVideo: () => void;
  showToAll: (isShown: boolean) => void;
  askToUnmute: () => void;
  mute: () => void;
  setModerator: (isModerator: boolean) => void;
  askToRemove: () => void;
  openProfile: () => void;
  openChat: () => void;
  report: () => void;
}

type Entry = ActionSheetButton | false;

/** What this user can do about a participant of the call. */
export const menuButtons = (facts: MenuFacts, act: MenuActions): ActionSheetButton[] => {
  const { target, ownUserId, rights, spotlightUserId, view } = facts;
  // The view keeps ids as strings, the rights and the spotlight as numbers. Comparing the number 6
  // with a pinned '6' would never match.
  const id = String(target);
  const isPinned = view.pinnedParticipantId === id;
  const isShownToAll = spotlightUserId === target;
  const isModerator = rights.moderatorIds.includes(target);
  const isOther = target !== ownUserId;
  const canAsk = ownUserId !== null && mayAskToUnmute(rights, ownUserId, target);
  const canAct = ownUserId !== null && mayActOn(rights, ownUserId, target);
  // canModerate looks only at the actor, so the own tile has to be ruled out here; the two rights
  // above check that themselves.
  const canShow = isOther && ownUserId !== null && canModerate(rights, ownUserId);
  const entries: Entry[] = [
    { text: isPinned ? 'Открепить' : 'Закрепить для себя', onPress: () => act.pin(!isPinned) },
    { text: 'Открыть на весь экран', onPress: act.showFullScreen },
    {
      text: view.hiddenSelf ? 'Показывать себя' : 'Не показывать себя',
      onPress: () => act.hideSelf(!view.hiddenSelf),
    },
    isOther && {
      text: view.hiddenVideoIds.includes(id) ? 'Показывать видео' : 'Скрыть видео участника',
      onPress: act.toggleVideo,
    },
    canShow && {
      text: isShownToAll ? 'Не показывать всем' : 'Показать всем',
      onPress: () => act.showToAll(!isShownToAll),
    },
    canAsk && { text: 'Попросить включить микрофон', onPress: act.askToUnmute },
    canAct && { text: 'Отключить микрофон', onPress: act.mute },
    canAct && {
      text: isModerator ? 'Снять модератора' : 'Назначить модератором',
      onPress: () => act.setModerator(!isModerator),
    },
    canAct && { text: 'Удалить из звонка', style: 'destructive', onPress: act.askToRemove },
    isOther && { text: 'Открыть профиль', onPress: act.openProfile },
    isOther && { text: 'Написать сообщение', onPress: act.openChat },
    isOther && { text: 'Пожаловаться', style: 'destructive', onPress: act.report },
    CANCEL,
  ];
  // An entry whose condition fails is false in the array; dropping those leaves the others in the
  // order written above.
  return entries.filter((entry) => entry !== false);
};
