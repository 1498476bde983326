/** Gives the phone what a browser has from birth: `RTCPeerConnection`, `navigator.mediaDevices` and their kin. */
import { registerGlobals } from '@livekit/react-native';

registerGlobals();
