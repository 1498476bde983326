import { warnBg } from '@/lib/warnBg';
import { useAppDispatch, useAppSelector, useAppStore } from '@/store/hooks';
import { useActionSheet, type ActionSheetButton } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';
import { useOneAtATime } from '@/ui/useOneAtATime';

import { ongoingCall } from '../callRecord';
import { useSpeaker } from '../devices/callSound';
import { selectCallView, selectOwnMedia } from '../selectors';
import { shareScreen } from '../share/shareScreen';
import { callsActions } from '../slice';
import { CallControlsRow, menuEntry } from '../stage/controls/CallControlsRow';
import {
  controlInventory,
  usualControls,
  type ControlId,
  type ControlSpec,
} from '../stage/controls/controls';
import { availableModes, CALL_MODE_LABEL } from '../stage/modes';
import type { CallMedia, CallModePreference } from '../types';
import { roomClient, switchCamera, useLocalParticipant } from './client';

interface CallControlsProps {
  callId: string;
  media: CallMedia;
  isGroup: boolean;
  expanded: boolean;
  rowWidth: number;
  onMinimize: () => void;
  onOpenChat: () => void;
  onHangup: () => void;
  onFocus: () => void;
}

/** The buttons of a call through the media server. The room follows the choices that they record. */
export function CallControls({
  callId,
  media,
  isGroup,
  expanded,
  rowWidth,
  onMinimize,
  onOpenChat,
  onHangup,
  onFocus,
}: CallControlsProps) {
  const dispatch = useAppDispatch();
  const store = useAppStore();
  const { micOn, camOn } = useAppSelector(selectOwnMedia);
  const { participantPanelOpen, screenShareAutoSwitch } = useAppSelector(selectCallView);
  const { localParticipant, isScreenShareEnabled } = useLocalParticipant();
  const openModeMenu = useModeMenu(callId);
  const { speakerOn, toggleSpeaker } = useSpeaker(callId, media);

  const [toggleShare] = useOneAtATime(async () => {
    try {
      if (isScreenShareEnabled) await localParticipant.setScreenShareEnabled(false);
      else await shareScreen(localParticipant, () => !!ongoingCall(store.getState(), callId));
    } catch (error) {
      warnBg('screen share toggle failed', error);
    }
  });

  const spec: Record<ControlId, ControlSpec> = {
    ...usualControls({
      micOn,
      camOn,
      speakerOn,
      toggleMic: () => dispatch(callsActions.ownMediaChosen({ callId, micOn: !micOn })),
      toggleCamera: () => dispatch(callsActions.ownMediaChosen({ callId, camOn: !camOn })),
      flipCamera: () => void switchCamera(localParticipant),
      openChat: onOpenChat,
      toggleSpeaker,
      minimize: onMinimize,
      hangup: onHangup,
    }),
    mode: { icon: 'layout', label: 'Режим показа', onPress: openModeMenu },
    participants: {
      icon: 'users',
      label: participantPanelOpen ? 'Скрыть участников' : 'Все участники',
      active: participantPanelOpen,
      onPress: () =>
        dispatch(callsActions.setParticipantPanelOpen({ callId, open: !participantPanelOpen })),
    },
    share: {
      icon: 'monitor',
      label: isScreenShareEnabled ? 'Остановить показ экрана' : 'Показать экран',
      active: isScreenShareEnabled,
      onPress: () => void toggleShare(),
    },
  };

  const extras = expanded ? [] : [menuEntry(spec.minimize)];
  if (isGroup) {
    extras.push({
      text: screenShareAutoSwitch
        ? 'Не переключать режим при демонстрации'
        : 'Переключать режим при демонстрации',
      icon: 'monitor',
      onPress: () =>
        dispatch(
          callsActions.setScreenShareAutoSwitch({ callId, enabled: !screenShareAutoSwitch }),
        ),
    });
  }

  return (
    <CallControlsRow
      ids={controlInventory({
        isVideo: media === 'video',
        isGroup,
        expanded,
        canShareScreen: isGroup && roomClient().canPublishScreen,
      })}
      spec={spec}
      menuExtras={extras}
      rowWidth={rowWidth}
      onFocus={onFocus}
    />
  );
}

/** How the people of a group call are shown. */
const useModeMenu = (callId: string) => {
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  const { modePreference, pinnedParticipantId } = useAppSelector(selectCallView);
  const choice = (text: string, mode: CallModePreference | null): ActionSheetButton => ({
    text,
    icon: mode === modePreference ? 'check' : 'circle',
    onPress: () => dispatch(callsActions.setViewMode({ callId, mode })),
  });
  return () => {
    const modes = availableModes(pinnedParticipantId !== null);
    showSheet('Режим показа', 'Автоматически — раскладка подстраивается под число участников', [
      ...modes.map((mode) => choice(CALL_MODE_LABEL[mode], mode)),
      choice('Автоматически', null),
      CANCEL,
    ]);
  };
};
