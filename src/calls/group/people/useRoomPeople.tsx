'use no memo';
/** Who is in the room now, as cards. Its client changes participants in place, so nothing may be remembered by them. */
import type { Participant } from 'livekit-client';
import { useEffect, useState, useSyncExternalStore, type ReactElement } from 'react';
import { shallowEqual } from 'react-redux';

import { isEqual } from '@/lib/isEqual';
import { loadUnknownUsers } from '@/people/requests';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useLingering } from '@/ui/useLingering';

import { buildCallRoster, livekitUserId, stableRosterOrder, type RosterEntry } from './roster';
import type { ParticipantCard, ScreenShare } from '../types';
import { useActiveSpeaker } from './useActiveSpeaker';
import {
  getTrackFacing,
  hasPicture,
  onCameraFacingChanged,
  roomClient,
  useIsConnected,
  useLocalParticipant,
  useRemoteParticipants,
  useTracks,
  type TrackRef,
} from '../../room/client';
import { toCallConnQuality } from '../../room/health/quality';

type RoomCard = Omit<ParticipantCard, 'pinned' | 'spotlighted'>;

/** One view for each publication: what stays the same object isn't drawn again. */
const pictures = new WeakMap<object, { isMirrored: boolean; view: ReactElement }>();

const pictureOf = (trackRef: TrackRef) => {
  const { publication, participant } = trackRef;
  if (!publication?.track) return undefined;
  const isMirrored = participant.isLocal && getTrackFacing(publication.track) === 'user';
  const known = pictures.get(publication);
  if (known?.isMirrored === isMirrored) return known.view;
  const { VideoView } = roomClient();
  const view = <VideoView trackRef={trackRef} mirror={isMirrored} style={FILL} />;
  pictures.set(publication, { isMirrored, view });
  return view;
};

const FILL = { position: 'absolute', left: 0, top: 0, width: '100%', height: '100%' } as const;

/**
 * The client tells of much that nobody sees. What is the same as before stays the same list, so that the stage isn't
 * drawn again.
 */
const useSameList = <T extends object>(next: T[]) => {
  const [kept, setKept] = useState(next);
  const isSame =
    next.length === kept.length && next.every((item, i) => shallowEqual(item, kept[i]));
  if (!isSame) setKept(next);
  return isSame ? kept : next;
};

/** After a restart of the media server everybody comes back to an empty room, one by one. */
const RETURN_MS = 5000;

/** While the room reconnects the others are gone from it, and stay where they were. */
const useRoster = (people: readonly Participant[], isConnected: boolean) => {
  const [roster, setRoster] = useState<RosterEntry[]>([]);
  const isReturning = useLingering(!isConnected, RETURN_MS);
  const present = isReturning ? [...people, ...roster] : people;
  const next = stableRosterOrder(roster, buildCallRoster(present));
  if (!isEqual(next, roster)) setRoster(next);

  const dispatch = useAppDispatch();
  const key = next.map(({ uid }) => uid).join();
  useEffect(() => {
    if (key) void dispatch(loadUnknownUsers(key.split(',').map(Number)));
  }, [key, dispatch]);
  return next;
};

/** Name and picture of each, in turn. */
const useProfiles = (userIds: readonly number[]) =>
  useAppSelector(
    ({ users }) =>
      userIds.flatMap((id) => {
        const user = users.entities.get(id);
        return [user?.name, user?.avatar];
      }),
    shallowEqual,
  );

export const useRoomPeople = (isVideo: boolean) => {
  const isConnected = useIsConnected();
  const { localParticipant } = useLocalParticipant();
  const remote = useRemoteParticipants();
  const cameras = useTracks(['camera']);
  const ownCamera = cameras.find(({ participant }) => participant.isLocal)?.publication?.track;
  useSyncExternalStore(onCameraFacingChanged, () => getTrackFacing(ownCamera));

  const people = [localParticipant, ...remote, ...cameras.map(({ participant }) => participant)];
  const roster = useRoster(people, isConnected);
  const profiles = useProfiles(roster.map(({ uid }) => uid));
  const present = roster.map(
    ({ uid, identity }) =>
      people.find((person) => person.identity === identity) ??
      people.find((person) => livekitUserId(person.identity) === uid),
  );
  const speakers = useActiveSpeaker(
    roster.map(({ uid }, i) => ({ id: String(uid), participant: present[i] })),
  );

  const pictureFor = ({ uid, identity }: RosterEntry) => {
    const seen = cameras.filter(hasPicture);
    return (
      seen.find(({ participant }) => participant.identity === identity) ??
      seen.find(({ participant }) => livekitUserId(participant.identity) === uid)
    );
  };
  const cards = roster.map((entry, i): RoomCard => {
    const { uid, isLocal } = entry;
    const id = String(uid);
    const participant = present[i];
    const quality = toCallConnQuality(participant?.connectionQuality);
    const picture = isVideo ? pictureFor(entry) : undefined;
    const isAway = quality === 'lost' || !participant;
    return {
      id,
      isLocal,
      // A picture may still be on its way.
      cameraOn: isVideo && participant ? !!picture || participant.isCameraEnabled : undefined,
      name: isLocal ? 'Вы' : (profiles[2 * i] ?? `#${uid}`),
      avatarUri: profiles[2 * i + 1] ?? undefined,
      micEnabled: participant?.isMicrophoneEnabled ?? true,
      speaking: speakers.audible.includes(id),
      quality,
      state: isAway ? 'reconnecting' : 'live',
      video: picture && pictureOf(picture),
    };
  });
  const ownUserId = livekitUserId(localParticipant.identity);
  return { people: useSameList(cards), isConnected, activeSpeakerId: speakers.activeId, ownUserId };
};

const NO_SHARES: ScreenShare[] = [];

/** The screens that are shown to the call. */
export const useShares = () => {
  const tracks = useTracks(['screen_share']).filter(({ publication }) => publication?.track);
  const profiles = useProfiles(
    tracks.map(({ participant }) => livekitUserId(participant.identity) ?? 0),
  );
  if (!tracks.length) return NO_SHARES;
  return tracks.map((track, i): ScreenShare => {
    const { identity, isLocal } = track.participant;
    return { id: identity, name: profiles[2 * i] ?? 'Участник', isOwn: isLocal, track };
  });
};
