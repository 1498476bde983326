import { memo, useEffect, useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';

import { StreamView } from '@/platform/calls/webrtc';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import {
  getP2pMediaSnapshot,
  NO_MEDIA,
  p2pEnableVideo,
  p2pDisableVideo,
  p2pSetMicEnabled,
  p2pSwitchCamera,
  subscribeP2pMedia,
} from './session';
import { setCallMediaVideo } from '../control/moderation';
import { useSpeaker } from '../devices/callSound';
import type { CallP2pMediaProps } from '../overlay/mediaProps';
import { selectOwnMedia } from '../selectors';
import { CallMediaFrame } from '../stage/CallMediaFrame';
import { CallOneToOneStage } from '../stage/CallOneToOneStage';
import { Connecting } from '../stage/Connecting';
import { CallControlsRow, menuEntry } from '../stage/controls/CallControlsRow';
import { controlInventory, usualControls } from '../stage/controls/controls';
import { videoLayerZOrder, type CallSlot } from '../stage/modes';

/** A call whose sound and pictures go directly from device to device. The screen around it counts the seconds. */
export const CallP2pMedia = memo(function CallP2pMedia(props: CallP2pMediaProps) {
  const { callId, media, minimized, onMinimize } = props;
  const dispatch = useAppDispatch();
  const { connected, local, remote, remoteHasVideo, facing } = useP2pMedia(callId);
  const { micOn, camOn } = useAppSelector(selectOwnMedia);
  // Others with rights may have turned it off; here no server does so for the link.
  useEffect(() => void dispatch(p2pSetMicEnabled(micOn)), [micOn, dispatch]);
  const { speakerOn, toggleSpeaker } = useSpeaker(callId, media);

  // Whoever presses again while the camera starts gets the same one.
  const startCamera = async () => {
    const isOn = await dispatch(p2pEnableVideo(callId));
    if (isOn) void dispatch(setCallMediaVideo(callId));
  };
  if (minimized) return null;

  const controls = usualControls({
    micOn,
    camOn,
    speakerOn,
    toggleMic: () => dispatch(p2pSetMicEnabled(!micOn)),
    toggleCamera: () => void (camOn ? dispatch(p2pDisableVideo(callId)) : startCamera()),
    flipCamera: p2pSwitchCamera,
    openChat: props.onOpenChat,
    toggleSpeaker,
    minimize: onMinimize,
    hangup: props.onHangup,
  });

  const draw = (stream: MediaStream, slot: CallSlot, mirror = false) => (
    // The phone keeps the old direction and layer of a view that is there already.
    <StreamView
      key={`${slot} ${mirror}`}
      stream={stream}
      mirror={mirror}
      zOrder={videoLayerZOrder(slot)}
      style={styles.picture}
    />
  );
  return (
    <CallMediaFrame
      callId={callId}
      bottomHostStyle={props.bottomHostStyle}
      renderStage={(bottomStackHeight, areControlsHidden) =>
        media === 'video' && (
          <CallOneToOneStage
            peerName={props.peerName}
            peerAvatar={props.peerAvatar}
            bottomStackHeight={bottomStackHeight}
            areControlsHidden={areControlsHidden}
            renderLocal={(slot) => local && camOn && draw(local, slot, facing === 'user')}
            renderRemote={(slot) => remote && remoteHasVideo && draw(remote, slot)}
          />
        )
      }
      renderControls={({ expanded, ...area }) => (
        <CallControlsRow
          {...area}
          ids={controlInventory({
            isVideo: media === 'video',
            isGroup: false,
            expanded,
          })}
          spec={controls}
          menuExtras={expanded ? [] : [menuEntry(controls.minimize)]}
        />
      )}
    >
      {!connected && <Connecting peerName={props.peerName} />}
    </CallMediaFrame>
  );
});

const useP2pMedia = (callId: string) => {
  const media = useSyncExternalStore(subscribeP2pMedia, getP2pMediaSnapshot);
  return media.callId === callId ? media : NO_MEDIA;
};

const styles = StyleSheet.create({
  picture: { position: 'absolute', left: 0, top: 0, width: '100%', height: '100%' },
});
