import type { Room } from 'livekit-client';

import { CallControls } from './CallControls';
import { roomClient, useRemoteParticipants } from './client';
import { CallNotice } from './health/CallNotice';
import { RoomMedia } from './RoomMedia';
import type { CallLiveMediaProps } from '../overlay/mediaProps';
import { CallMediaFrame } from '../stage/CallMediaFrame';
import { Connecting } from '../stage/Connecting';

/** A call through the media server. Minimised, it is still heard. */
export function CallLiveMedia({ room, ...props }: CallLiveMediaProps & { room: Room }) {
  const { callId, media, isGroup, minimized, systemUi } = props;
  const { RoomAudioRenderer, RoomContext } = roomClient();
  const shown = isGroup || media === 'video' ? 'pictures' : 'portrait';

  return (
    <RoomContext value={room}>
      <RoomAudioRenderer />
      {!minimized && <Surface {...props} />}
      <CallNotice
        callId={callId}
        media={media}
        systemUi={systemUi}
        over={minimized ? 'app' : shown}
      />
    </RoomContext>
  );
}

const Surface = (call: CallLiveMediaProps) => (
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
    renderControls={(area) => <CallControls {...call} {...area} />}
  >
    {!call.isGroup && <Missing peerName={call.peerName} />}
  </CallMediaFrame>
);

/** Until both are in the room. */
const Missing = ({ peerName }: { peerName: string }) =>
  useRemoteParticipants().length === 0 && <Connecting peerName={peerName} />;
