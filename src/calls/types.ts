import type { ChatType } from '@/store/chatKey';

export type CallMedia = 'audio' | 'video';

/** Through the media server, or between the two devices. */
export type CallMediaMode = 'sfu' | 'p2p';

/** What a device needs to join the call's room on the media server. */
export interface CallGrant {
  url: string;
  token: string;
  /** Milliseconds since the epoch; null never expires. */
  expiresAt: number | null;
}

/** The server's whole view of one call. */
export interface CallSnapshot {
  callId: string;
  /** "active" once answered, "ended" once over; with any other value the call still rings. */
  state: string;
  endReason?: string | null;
  seq: number;
  /** Who is in the call now. */
  members: number[];
  callerId: number | null;
  moderatorIds: number[];
  spotlightUserId: number | null;
}

export interface CallPeer {
  userId: number;
  name: string | null;
  avatar: string | null;
}

/** A moderation notice for this user. */
export interface CallNotice {
  kind: 'removed' | 'muted' | 'unmuteRequested';
  byUserId: number;
  seq: number;
}

/** Towards the user, or away from them. */
export type CameraFacing = 'user' | 'environment';

/** What the user lets others hear and see. */
export interface OwnMedia {
  micOn: boolean;
  camOn: boolean;
  /** Which way the camera looks: to the user, unless they have turned it round. */
  facing?: CameraFacing;
}

/** The one call that this device shows. */
export interface CallRecord {
  callId: string;
  phase: 'incoming' | 'outgoing' | 'active' | 'ended';
  media: CallMedia;
  chatType: ChatType;
  chatId: number;
  /** null for a group call placed here. */
  peer: CallPeer | null;
  grant: CallGrant | null;
  /** The highest sequence number of the server applied so far. */
  seq: number;
  /** That of the latest answer that let this device in; 0 before the first. */
  letInSeq: number;
  endReason: string | null;
  /** On this device's clock, in milliseconds; only while the call rings here. */
  ringExpiresAt: number | null;
  /** The callee's device has reported that it rings. */
  peerRinging: boolean;
  /** The phone's own call screen shows this ring. */
  systemRing: boolean;
  callerId: number | null;
  /** In the order in which they were appointed. */
  moderatorIds: number[];
  spotlightUserId: number | null;
  notice: CallNotice | null;
  mediaMode: CallMediaMode;
  /** As the server sent it; the peer-to-peer link picks out what it can use. */
  iceServers: unknown[] | null;
  p2pFellBack: boolean;
  p2pFallbackReason: string | null;
  /** The user's last word. It holds for every link of the call, and nobody else's choice changes it. */
  ownMedia: OwnMedia;
  /** Answered on the phone's own call screen, and not seen in the app since: only an app in front may open one. */
  cameraWaits: boolean;
}

export type CallModePreference = 'gallery' | 'speaker' | 'pinned' | 'screen_share';

/** How the user has arranged the call `callId`; participant ids are user ids as decimal text. */
export interface CallView {
  callId: string;
  /** null: the mode follows what happens in the call. */
  modePreference: CallModePreference | null;
  page: number;
  pinnedParticipantId: string | null;
  hiddenSelf: boolean;
  hiddenVideoIds: string[];
  participantPanelOpen: boolean;
  screenShareAutoSwitch: boolean;
  activeShareId: string | null;
  shareRailCollapsed: boolean;
}

/** A call that goes on in a chat, whether this device takes part or not. */
export interface ActiveChatCall {
  callId: string;
  media: CallMedia;
  participants: number[];
  createdAt: unknown;
}

/** The screen before joining a chat's call. */
export interface JoinPreview {
  chatId: number;
  chatType: ChatType;
  media: CallMedia;
  micOn: boolean;
  camOn: boolean;
}
