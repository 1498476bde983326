/*
 * Gives the stage a function that opens the action sheet for one participant. Each call looks up
 * the card, passes the present rights, view and spotlight to the menu builder, and ties its
 * actions to store dispatches, navigation or the stage's own callback. Removing somebody takes a
 * second sheet, and only its confirmation dispatches.
 */
import { usePathname } from 'expo-router';
import { useEffect } from 'react';

import {
  openChatFromAbove,
  openFromAbove,
  openSelectionFromAbove,
} from '@/navigation/openFromAbove';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useActionSheet, useDropQuestion } from '@/ui/sheet';
import { confirmButtons } from '@/ui/sheet/buttons';

import { menuButtons } from './menuButtons';
import {
  askParticipantToUnmute,
  muteParticipant,
  removeParticipant,
  setCallModerator,
  spotlightParticipant,
} from '../../control/moderation';
import { selectCallView } from '../../selectors';
import { callsActions } from '../../slice';
import type { CallRightsContext } from '../people/ranks';

interface Stage {
  callId: string;
  /** Those that the stage shows. */
  cards: readonly { id: string; name: string }[];
  rights: CallRightsContext;
  ownUserId: number | null;
  showFullScreen: (participantId: string) => void;
}

/** Opens the menu of a participant whom the stage shows. */
export const useParticipantMenu = (stage: Stage) => {
  const { callId, cards, rights, ownUserId, showFullScreen } = stage;
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  const dropQuestion = useDropQuestion();
  // The call has ended meanwhile.
  useEffect(() => dropQuestion, [dropQuestion]);
  const path = usePathname();
  const view = useAppSelector(selectCallView);
  // Null covers both no current call and a call in which nobody is shown to all.
  const spotlightUserId = useAppSelector(({ calls }) => calls.current?.spotlightUserId ?? null);

  // An id without a card opens nothing, as when the participant has gone from the stage; the
  // card's name is needed for the titles.
  return (participantId: string) => {
    const card = cards.find(({ id }) => id === participantId);
    if (!card) return;
    // Must be a bare user id: '42' gives 42, but '42:device' would give NaN. The string form goes
    // on to the slice, the number to the moderation actions.
    const target = Number(participantId);
    const user = { chatId: target, chatType: 'user' as const };

    const askToRemove = () =>
      showSheet(
        `Удалить ${card.name} из звонка?`,
        'Вернуться в этот звонок он не сможет.',
        confirmButtons('Удалить', () => void dispatch(removeParticipant(callId, target))),
      );

    // Built once per opening, so these buttons keep the texts and wanted states of that moment
    // even if the spotlight changes while the sheet is open.
    const buttons = menuButtons(
      { target, ownUserId, rights, spotlightUserId, view },
      {
        pin: (isPinned) => {
          const pinned = isPinned ? participantId : null;
          dispatch(callsActions.setPinned({ callId, participantId: pinned }));
        },
        showFullScreen: () => showFullScreen(participantId),
        hideSelf: (hidden) => dispatch(callsActions.setHiddenSelf({ callId, hidden })),
        toggleVideo: () => dispatch(callsActions.toggleHiddenVideo({ callId, participantId })),
        // Null takes the spotlight away; a user id gives it to that participant.
        showToAll: (isShown) =>
          void dispatch(spotlightParticipant(callId, isShown ? target : null)),
        askToUnmute: () => void dispatch(askParticipantToUnmute(callId, target)),
        mute: () => void dispatch(muteParticipant(callId, target)),
        setModerator: (isModerator) => void dispatch(setCallModerator(callId, target, isModerator)),
        askToRemove,
        openProfile: () => openSelectionFromAbove(path, { kind: 'user', userId: target }),
        openChat: () => openChatFromAbove(path, user),
        report: () =>
          openFromAbove(path, {
            pathname: '/(app)/report',
            params: { kind: 'user', userId: participantId },
          }),
      },
    );
    showSheet(card.name, undefined, buttons);
  };
};
