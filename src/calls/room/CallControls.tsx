import { warnBg } from '@/lib/warnBg';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useActionSheet, type ActionSheetButton } from '@/ui/sheet';

import { useProximityScreenOff } from '../devices/useProximityScreenOff';
import { selectCallView, selectOwnMedia } from '../selectors';
import { canPublishScreen } from '../share/canPublishScreen';
import { callsActions } from '../slice';
import {
  CallControlsRow,
  controlInventory,
  type ControlId,
  type ControlSpec,
} from '../stage/controls';
import { availableModes, CALL_MODE_LABEL } from '../stage/modes';
import { useSpeakerRoute } from '../stage/useSpeakerRoute';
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
  const { micOn, camOn } = useAppSelector(selectOwnMedia);
  const { participantPanelOpen, screenShareAutoSwitch } = useAppSelector(selectCallView);
  const { localParticipant, isScreenShareEnabled } = useLocalParticipant();
  const { speakerOn, toggleSpeaker } = useSpeakerRoute(media);
  useProximityScreenOff(speakerOn, media);
  const openModeMenu = useModeMenu(callId);

  const shareScreen = async () => {
    try {
      await localParticipant.setScreenShareEnabled(!isScreenShareEnabled);
    } catch (error) {
      warnBg('screen share toggle failed', error);
    }
  };

  const spec: Record<ControlId, ControlSpec> = {
    mic: {
      icon: micOn ? 'mic' : 'mic-off',
      label: micOn ? 'Выключить микрофон' : 'Включить микрофон',
      active: !micOn,
      onPress: () => dispatch(callsActions.ownMediaChosen({ callId, micOn: !micOn })),
    },
    camera: {
      icon: camOn ? 'video' : 'video-off',
      label: camOn ? 'Выключить камеру' : 'Включить камеру',
      active: !camOn,
      onPress: () => dispatch(callsActions.ownMediaChosen({ callId, camOn: !camOn })),
    },
    flip: {
      icon: 'refresh-cw',
      label: 'Перевернуть камеру',
      onPress: () => void switchCamera(localParticipant),
    },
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
      onPress: () => void shareScreen(),
    },
    chat: { icon: 'message-circle', label: 'Открыть чат', onPress: onOpenChat },
    speaker: {
      icon: speakerOn ? 'volume-2' : 'volume-1',
      label: speakerOn ? 'Выключить громкую связь' : 'Включить громкую связь',
      active: speakerOn,
      onPress: toggleSpeaker,
    },
    minimize: { icon: 'minimize-2', label: 'Свернуть звонок', onPress: onMinimize },
    end: { icon: 'phone-off', label: 'Завершить звонок', tone: 'danger', onPress: onHangup },
  };

  const extras: ActionSheetButton[] = [];
  if (!expanded) {
    extras.push({ text: 'Свернуть звонок', icon: 'minimize-2', onPress: onMinimize });
  }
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
        hasSpeakerToggle: true,
        canShareScreen: isGroup && canPublishScreen({ os: roomClient().os }),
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
    const modes = availableModes({ hasPin: pinnedParticipantId !== null, screenShare: false });
    showSheet('Режим показа', 'Автоматически — раскладка подстраивается под число участников', [
      ...modes.map((mode) => choice(CALL_MODE_LABEL[mode], mode)),
      choice('Автоматически', null),
      { text: 'Отмена', style: 'cancel' },
    ]);
  };
};
