import type { Room } from 'livekit-client';

import { listenToRoom, roomClient } from './client';

/** Whoever drops out for a moment finds the call again. */
const GRACE_MS = 4000;
/** After this device has been away itself: both may have lost the room, and the other one looks for it longer. */
const RETURN_MS = 30_000;

/** Tells when the other one of a call between two has left the room for good. Returns how to stop. */
export const watchPeer = (room: Room, onGone: () => void) => {
  const { RoomEvent } = roomClient();
  let wasHere = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = () => {
    clearTimeout(timer);
    timer = undefined;
  };

  const look = (patience: number) => {
    if (room.remoteParticipants.size) {
      wasHere = true;
      stop();
    } else if (wasHere) {
      timer ??= setTimeout(onGone, patience);
    }
  };
  const onChange = () => look(GRACE_MS);
  const onReturn = () => look(RETURN_MS);

  const stopListening = listenToRoom(
    room,
    [RoomEvent.ParticipantConnected, onChange],
    [RoomEvent.ParticipantDisconnected, onChange],
    [RoomEvent.Connected, onReturn],
    [RoomEvent.Reconnected, onReturn],
    // Then everybody seems to be gone.
    [RoomEvent.SignalReconnecting, stop],
    [RoomEvent.Reconnecting, stop],
    [RoomEvent.Disconnected, stop],
  );
  onChange();
  return () => {
    stop();
    stopListening();
  };
};
