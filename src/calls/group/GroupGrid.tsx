/*
 * Connects the stage of a group call to the store and the room. The people in the room become
 * cards that carry the user's pin, the spotlight and hidden videos, and GroupStage gets them along
 * with callbacks that dispatch view changes for this call. Who is fullscreen is local state and
 * ends with this component. The participant menu works on its own list, with rights drawn from the
 * call, the group's roles and its owner.
 */
import { useEffect, useState } from 'react';

import { loadRoomRoles } from '@/people/groups/requests';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { selectCallView } from '../selectors';
import { callsActions } from '../slice';
import { GroupStage } from './GroupStage';
import { useParticipantMenu } from './panel/participantMenu';
import type { CallRightsContext } from './people/ranks';
import { useRoomPeople, useShares } from './people/useRoomPeople';

export interface GroupGridProps {
  callId: string;
  mediaIsVideo: boolean;
  /** The height of the controls at the bottom, 0 until it has been measured. */
  bottomStackHeight: number;
}

/** The picture of a group call: everybody in its room, as the user has arranged them. */
export function GroupGrid({ callId, mediaIsVideo, bottomStackHeight }: GroupGridProps) {
  const dispatch = useAppDispatch();
  const view = useAppSelector(selectCallView);
  const spotlightUserId = useAppSelector(({ calls }) => calls.current?.spotlightUserId ?? null);
  const { people, ownUserId, activeSpeakerId, isConnected } = useRoomPeople(mediaIsVideo);
  const shares = useShares();
  const [fullscreenId, setFullscreenId] = useState<string | null>(null);

  // Card ids are strings and the spotlight is a number, so it is converted before comparing.
  // Hiding a video takes away the picture only; the person keeps a card.
  const cards = people.map((person) => ({
    ...person,
    pinned: person.id === view.pinnedParticipantId,
    spotlighted: person.id === String(spotlightUserId),
    video: view.hiddenVideoIds.includes(person.id) ? undefined : person.video,
  }));
  // For the menu alone. The stage gets all cards, because it filters its tiles itself and still
  // lists the user in the participants panel.
  const shown = view.hiddenSelf ? cards.filter(({ isLocal }) => !isLocal) : cards;
  const openMenu = useParticipantMenu({
    callId,
    cards: shown,
    rights: useRights(shown.map(({ id }) => Number(id))),
    ownUserId,
    showFullScreen: setFullscreenId,
  });

  return (
    <GroupStage
      cards={cards}
      shares={shares}
      view={view}
      fullscreenId={fullscreenId}
      activeSpeakerId={activeSpeakerId}
      spotlightUserId={spotlightUserId}
      isSteady={isConnected}
      bottomStackHeight={bottomStackHeight}
      onPin={(participantId) => dispatch(callsActions.setPinned({ callId, participantId }))}
      onPage={(page) => dispatch(callsActions.setViewPage({ callId, page }))}
      onPanel={(open) => dispatch(callsActions.setParticipantPanelOpen({ callId, open }))}
      onShare={(participantId) => dispatch(callsActions.setActiveShare({ callId, participantId }))}
      onRail={(collapsed) => dispatch(callsActions.setShareRailCollapsed({ callId, collapsed }))}
      onFullscreen={setFullscreenId}
      onMenu={openMenu}
    />
  );
}

/** Who may moderate whom. */
const useRights = (memberIds: number[]): CallRightsContext => {
  const dispatch = useAppDispatch();
  const call = useAppSelector(({ calls }) => calls.current);
  // Null outside a group chat, which switches off the lookups and the loading below.
  const groupId = call?.chatType === 'group' ? call.chatId : null;
  const roles = useAppSelector(({ chats }) => (groupId ? chats.roomRoles[groupId] : undefined));
  const owner = useAppSelector(({ chats }) => (groupId ? chats.rooms[groupId]?.author : undefined));
  // Once the roles are in the store this turns false and the effect asks no more. Until then the
  // owner, if known, is the one group admin.
  const isMissing = groupId !== null && !roles;
  useEffect(() => {
    if (isMissing) void dispatch(loadRoomRoles(groupId));
  }, [isMissing, groupId, dispatch]);

  // With owner 1 and admin 2 in the list and 1 as the room's author, groupAdminIds becomes [1, 2,
  // 1]. It may hold duplicates, so it suits a membership test but not a count.
  const admins = (roles ?? []).filter(({ role }) => role === 'owner' || role === 'admin');
  return {
    callerId: call?.callerId ?? null,
    moderatorIds: call?.moderatorIds ?? [],
    // The list of roles may leave the owner out.
    groupAdminIds: [...admins.map(({ userId }) => userId), ...(owner ? [owner] : [])],
    memberIds,
  };
};
