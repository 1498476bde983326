import { useEffect, useState } from 'react';

import { useAppStore } from '@/store/hooks';

import { CallControls } from './CallControls';
import { callRoomOptions, roomClient, useRemoteParticipants } from './client';
import { CallNotice } from './health/CallNotice';
import { RoomMedia } from './RoomMedia';
import { stayInRoom } from './stayInRoom';
import { watchPeer } from './watchPeer';
import { useCallSound, type Speaker } from '../devices/useCallSound';
import type { CallLiveMediaProps } from '../overlay/mediaProps';
import { Connecting } from '../p2p/CallP2pMedia';
import { CallMediaFrame } from '../stage/CallMediaFrame';

/**
 * A call through the media server, for as long as it lasts: minimised, it is still heard. The room is joined with
 * the call's own grant, so that a newer one leaves the running connection alone.
 */
export function CallLiveMedia(props: CallLiveMediaProps) {
  const { callId, media, isGroup, minimized, systemUi, onHangup } = props;
  const { Room, RoomAudioRenderer, RoomContext } = roomClient();
  const [room] = useState(() => new Room(callRoomOptions));
  const store = useAppStore();
  const speaker = useCallSound(media);

  useEffect(() => stayInRoom(room, store, callId), [room, store, callId]);
  useEffect(() => (isGroup ? undefined : watchPeer(room, onHangup)), [room, isGroup, onHangup]);

  const shown = isGroup || media === 'video' ? 'pictures' : 'portrait';

  return (
    <RoomContext value={room}>
      <RoomAudioRenderer />
      {!minimized && <Surface {...props} speaker={speaker} />}
      <CallNotice
        callId={callId}
        media={media}
        systemUi={systemUi}
        over={minimized ? 'app' : shown}
      />
    </RoomContext>
  );
}

const Surface = ({ speaker, ...call }: CallLiveMediaProps & { speaker: Speaker }) => (
  <CallMediaFrame
    callId={call.callId}
    bottomHostStyle={call.bottomHostStyle}
    renderStage={(bottomStackHeight, areControlsHidden) => (
      <RoomMedia
        {...call}
        bottomStackHeight={bottomStackHeight}
        areControlsHidden={areControlsHidden}
      />
    )}
    renderControls={(area) => <CallControls {...call} {...area} {...speaker} />}
  >
    {!call.isGroup && <Missing peerName={call.peerName} />}
  </CallMediaFrame>
);

/** Until both are in the room. */
const Missing = ({ peerName }: { peerName: string }) =>
  useRemoteParticipants().length === 0 && <Connecting peerName={peerName} />;
