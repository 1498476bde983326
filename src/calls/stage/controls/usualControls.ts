/*
 * Turns the state of one's own media and a set of callbacks into the specs of the usual call
 * buttons. Labels name what a press will do, not the present state: with the microphone on it
 * reads 'Выключить микрофон'. `active` marks a microphone or camera that is off, but a loudspeaker
 * that is on.
 */
import type { ControlSpec } from './row';
import type { OwnMedia } from '../../types';

interface UsualControls extends OwnMedia {
  speakerOn: boolean;
  /**
   * From here on the callbacks are gathered into `act` and handed over as `onPress` unchanged.
   */
  toggleMic: () => void;
  toggleCamera: () => void;
  flipCamera: () => void;
  openChat: () => void;
  toggleSpeaker: () => void;
  minimize: () => void;
  hangup: () => void;
}

/** What every call offers, however its media travel. */
export const usualControls = ({ micOn, camOn, speakerOn, ...act }: UsualControls) =>
  ({
    mic: {
      icon: micOn ? 'mic' : 'mic-off',
      label: micOn ? 'Выключить микрофон' : 'Включить микрофон',
      active: !micOn,
      onPress: act.toggleMic,
    },
    camera: {
      icon: camOn ? 'video' : 'video-off',
      label: camOn ? 'Выключить камеру' : 'Включить камеру',
      active: !camOn,
      onPress: act.toggleCamera,
    },
    flip: { icon: 'refresh-cw', label: 'Перевернуть камеру', onPress: act.flipCamera },
    chat: { icon: 'message-circle', label: 'Открыть чат', onPress: act.openChat },
    speaker: {
      icon: speakerOn ? 'volume-2' : 'volume-1',
      label: speakerOn ? 'Выключить громкую связь' : 'Включить громкую связь',
      active: speakerOn,
      onPress: act.toggleSpeaker,
    },
    minimize: { icon: 'minimize-2', label: 'Свернуть звонок', onPress: act.minimize },
    end: { icon: 'phone-off', label: 'Завершить звонок', tone: 'danger', onPress: act.hangup },
  }) satisfies Record<string, ControlSpec>;
