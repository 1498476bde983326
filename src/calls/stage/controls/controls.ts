/** Which buttons a call offers, and which of them have room in the row. Sizes in points. */
import type { IconName } from '@/ui/controls';

import type { OwnMedia } from '../../types';

export type ControlId =
  | 'mic'
  | 'camera'
  | 'flip'
  | 'mode'
  | 'participants'
  | 'share'
  | 'chat'
  | 'speaker'
  | 'minimize'
  | 'end';

export interface ControlSpec {
  icon: IconName;
  /** Also the text of its entry when the row has no room for it. */
  label: string;
  active?: boolean;
  tone?: 'danger';
  onPress: () => void;
}

export const CONTROL_SIZE = 56;
export const CONTROL_GAP = 16;
export const CONTROL_ROW_PADDING = 16;

interface UsualControls extends OwnMedia {
  speakerOn: boolean;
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

const LEAST_CONTROLS = 2;
/** The order in which controls leave the row. The microphone and the end of the call never do. */
const LEAVING: readonly ControlId[] = [
  'flip',
  'minimize',
  'share',
  'mode',
  'participants',
  'chat',
  'speaker',
  'camera',
];

interface Offer {
  isVideo: boolean;
  isGroup: boolean;
  expanded: boolean;
  canShareScreen?: boolean;
}

export const controlInventory = ({
  isVideo,
  isGroup,
  expanded,
  canShareScreen = false,
}: Offer): ControlId[] => {
  const offered: Record<ControlId, boolean> = {
    mic: true,
    camera: true,
    flip: isVideo,
    mode: isGroup,
    participants: isGroup,
    share: canShareScreen,
    chat: true,
    speaker: true,
    minimize: expanded,
    end: true,
  };
  return (Object.keys(offered) as ControlId[]).filter((id) => offered[id]);
};

export const controlCapacity = (width: number) => {
  const inner = width - 2 * CONTROL_ROW_PADDING;
  if (!Number.isFinite(inner) || inner < CONTROL_SIZE) return 0;
  return Math.floor((inner + CONTROL_GAP) / (CONTROL_SIZE + CONTROL_GAP));
};

interface Room {
  ids: readonly ControlId[];
  width: number;
  alwaysShowMenu?: boolean;
}

export const resolveControlRow = ({ ids, width, alwaysShowMenu = false }: Room) => {
  const capacity = controlCapacity(width);
  if (ids.length + (alwaysShowMenu ? 1 : 0) <= capacity) return { row: [...ids], menu: [] };
  // One place is for the button that opens the menu.
  const room = Math.max(LEAST_CONTROLS, capacity - 1);
  const leaving = LEAVING.filter((id) => ids.includes(id)).slice(0, Math.max(0, ids.length - room));
  return {
    row: ids.filter((id) => !leaving.includes(id)),
    menu: ids.filter((id) => leaving.includes(id)),
  };
};
