/** What the call screen hands to the two views that show and steer a call's media. */
import type { StyleProp, ViewStyle } from 'react-native';

import type { CallMedia } from '../types';

export interface CallP2pMediaProps {
  callId: string;
  media: CallMedia;
  /** The call is a small bar while the user works elsewhere in the app: sound goes on, nothing is drawn. */
  minimized: boolean;
  /** Where the controls stand: at the bottom, clear of the system's bars. */
  bottomHostStyle: StyleProp<ViewStyle>;
  onMinimize: () => void;
  onOpenChat: () => void;
  onHangup: () => void;
  peerName: string;
  peerAvatar: string | null;
}

export interface CallLiveMediaProps extends CallP2pMediaProps {
  isGroup: boolean;
  /** The phone's own call screen shows the call. */
  systemUi: boolean;
}
