import { useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';

import { GroupGrid } from '../group/GroupGrid';
import { CallOneToOneStage } from '../stage/CallOneToOneStage';
import { videoLayerZOrder, type CallSlot } from '../stage/modes';
import type { CallMedia } from '../types';
import {
  getTrackFacing,
  hasPicture,
  onCameraFacingChanged,
  roomClient,
  useTracks,
  type TrackRef,
} from './client';

interface RoomMediaProps {
  callId: string;
  media: CallMedia;
  isGroup: boolean;
  bottomStackHeight: number;
  areControlsHidden: boolean;
  peerName: string;
  peerAvatar: string | null;
}

/** What is to be seen of the people in the room. Between two people without a picture, that is nothing. */
export function RoomMedia({ isGroup, media, callId, ...stage }: RoomMediaProps) {
  const mediaIsVideo = media === 'video';
  if (isGroup) {
    const { bottomStackHeight } = stage;
    return <GroupGrid {...{ callId, mediaIsVideo, bottomStackHeight }} />;
  }
  return mediaIsVideo && <OneToOneStage {...stage} />;
}

type OneToOneStageProps = Pick<
  RoomMediaProps,
  'bottomStackHeight' | 'areControlsHidden' | 'peerName' | 'peerAvatar'
>;

function OneToOneStage(props: OneToOneStageProps) {
  const pictures = useTracks(['camera']).filter(hasPicture);
  const local = pictures.find(({ participant }) => participant.isLocal);
  const remote = pictures.find(({ participant }) => !participant.isLocal);
  const facing = useSyncExternalStore(onCameraFacingChanged, () =>
    getTrackFacing(local?.publication?.track),
  );
  return (
    <CallOneToOneStage
      {...props}
      renderLocal={(slot) => draw(slot, local, facing === 'user')}
      renderRemote={(slot) => draw(slot, remote)}
    />
  );
}

const draw = (slot: CallSlot, picture: TrackRef | undefined, mirror?: boolean) => {
  const { VideoView } = roomClient();
  return (
    picture?.publication && (
      <VideoView
        trackRef={picture}
        mirror={mirror}
        zOrder={videoLayerZOrder(slot)}
        style={StyleSheet.absoluteFill}
      />
    )
  );
};
