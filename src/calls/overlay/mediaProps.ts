/** What the call screen hands to the two views that show and steer a call's media. */
import type { StyleProp, ViewStyle } from 'react-native';

import type { CallMedia } from '../types';

interface CallMediaProps {
  callId: string;
  media: CallMedia;
  /** The call is a small bar while the user works elsewhere in the app: sound goes on, nothing is drawn. */
  minimized: boolean;
  /** Where the controls stand: at the bottom, clear of the system's bars. */
  bottomHostStyle: StyleProp<ViewStyle>;
  // The same functions for the whole call.
  onMinimize: () => void;
  onOpenChat: () => void;
  onHangup: () => void;
  peerName: string;
  peerAvatar: string | null;
}

export type CallP2pMediaProps = CallMediaProps;

export interface CallLiveMediaProps extends CallMediaProps {
  /** Of the media server, with the key to the call's room. */
  url: string;
  token: string;
  isGroup: boolean;
  /** The same function for the whole call: a countdown may hang on it. */
  onPeerLeft: () => void;
  /** The phone's own call screen shows the call. */
  systemUi: boolean;
  startWithMicMuted: boolean;
  startWithCameraOff: boolean;
}
