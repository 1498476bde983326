/*
 * Keeps the state of calls in Redux: the one call this device rings for, places or sits in, the
 * arrangement of its screen, the calls running in chats, and the screen before joining. Server
 * facts, answers to requests and user actions all arrive as reducers, and most pass through
 * `onCurrent`, which drops those naming a call other than the current one. Facts also carry a
 * sequence number, so a late one can't undo a newer one. Ids of ended calls and dismissed rings
 * are remembered apart from the current call, because a ring may arrive after the event that
 * cancels it.
 */
import { createSlice, isAnyOf, type PayloadAction } from '@reduxjs/toolkit';

import { isEqual } from '@/lib/isEqual';
import { chatKey, type ChatKey, type ChatRef } from '@/store/chatKey';

import {
  answer,
  type CallRights,
  type CallRoute,
  finish,
  newCall,
  raiseSeq,
  takeAnswer,
  takeRights,
  takeRoute,
} from './callRecord';
import type {
  ActiveChatCall,
  CallGrant,
  CallMedia,
  CallModePreference,
  CallNotice,
  CallPeer,
  CallRecord,
  CallSnapshot,
  CallView,
  JoinPreview,
  OwnMedia,
} from './types';

/**
 * At most one call is current. An ended one may stay in `current` with the phase 'ended' until its
 * last screen is closed, so a non-null `current` doesn't mean that a call is running.
 */
interface CallsState {
  current: CallRecord | null;
  /** Calls that have ended and must not come back, the newest first. */
  recentEnded: string[];
  /** Rings that this device must not show again, the newest first. */
  dismissedRings: string[];
  /** Counts only while it carries the current call's id. */
  view: CallView | null;
  /**
   * A chat without a running call has no key here; entries are deleted, not set to null.
   */
  activeByChat: Partial<Record<ChatKey, ActiveChatCall>>;
  joinPreview: JoinPreview | null;
}

type OfCall<P> = P & { callId: string };
/**
 * `seq` orders the facts of a call. It is compared with the number kept on the call's record, not
 * with the time of arrival.
 */
type Fact<P = unknown> = OfCall<P> & { seq: number };

/**
 * `from` becomes both the peer and the caller of the new record; the other fields go into it as
 * they are.
 */
type Ring = Fact<ChatRef> & { media: CallMedia; from: CallPeer; ringExpiresAt: number };

type PlacedCall = Fact<ChatRef & CallRoute> & {
  media: CallMedia;
  /** The chat's call was running already and this device joins it. */
  alreadyActive: boolean;
  /**
   * Null leaves a grant that the record already has in place.
   */
  grant: CallGrant | null;
  rights?: CallRights;
  /** What the user chose before. */
  startWith?: OwnMedia;
};

/**
 * With `ownUserId` null, membership can't be checked, so a sync then never concludes that another
 * device has answered.
 */
type Sync = CallRoute & {
  snapshot: CallSnapshot;
  grant: CallGrant | null;
  ownUserId: number | null;
};

type Acceptance = {
  by: { userId: number; deviceUuid: string };
  ownUserId: number | null;
  ownDeviceUuid: string | null;
};

type ChatCall = ChatRef & { call: ActiveChatCall };

/**
 * Limits each list of ids separately. The 33rd id pushes out the oldest, and from then on a late
 * ring for that one is no longer held back.
 */
const MAX_REMEMBERED = 32;

/**
 * Spread into each new view, which copies only the top level: `hiddenVideoIds` is the same array
 * in all of them until a reducer replaces it.
 */
export const DEFAULT_CALL_VIEW: Omit<CallView, 'callId'> = {
  modePreference: null,
  page: 0,
  pinnedParticipantId: null,
  hiddenSelf: false,
  hiddenVideoIds: [],
  participantPanelOpen: false,
  screenShareAutoSwitch: true,
  activeShareId: null,
  shareRailCollapsed: false,
};

const initialState: CallsState = {
  current: null,
  recentEnded: [],
  dismissedRings: [],
  view: null,
  activeByChat: {},
  joinPreview: null,
};

/**
 * Returns a new array and leaves the given one alone, so callers have to assign the result.
 */
const without = <T>(list: T[], item: T) => list.filter((other) => other !== item);

/**
 * An id that is known already moves to the front instead of appearing twice: 'c' added to a, b, c
 * gives c, a, b.
 */
const remember = (ids: string[], id: string) => [id, ...without(ids, id)].slice(0, MAX_REMEMBERED);

/**
 * An ended call that still shows its last screen doesn't count, so a new ring or a new call may
 * replace it.
 */
const isBusyWithAnother = ({ current }: CallsState, callId: string) =>
  current !== null && current.callId !== callId && current.phase !== 'ended';

/**
 * Only the panel closes. The other choices stay in the view until `onView` meets another call id.
 */
const closePanel = (state: CallsState) => {
  if (state.view) state.view.participantPanelOpen = false;
};

/** The user is in the call that the screen before joining was about. */
const closePreviewOf = (state: CallsState, { chatId, chatType }: ChatRef) => {
  const { joinPreview } = state;
  if (joinPreview?.chatId === chatId && joinPreview.chatType === chatType) state.joinPreview = null;
};

/**
 * Doesn't remember the id. Where the same ring must not return, the caller records that
 * separately, as `sentOut` does.
 */
const leave = (state: CallsState) => {
  state.current = null;
  closePanel(state);
};

const dismissRing = (state: CallsState, callId: string) => {
  state.dismissedRings = remember(state.dismissedRings, callId);
};

/**
 * The id has to be remembered: with `current` empty, a repeated ring for this call would otherwise
 * show again.
 */
const answeredElsewhere = (state: CallsState, callId: string) => {
  state.current = null;
  dismissRing(state, callId);
};

/** A ring vanishes; a call placed or joined here stays until the user closes its last screen. */
const end = (state: CallsState, callId: string, seq: number, reason: string) => {
  // Comes before the check for the current call, so that an end which overtakes its own ring still
  // keeps that ring away.
  state.recentEnded = remember(state.recentEnded, callId);
  const call = state.current;
  if (call?.callId !== callId) return;
  if (call.phase === 'incoming') return leave(state);
  closePanel(state);
  // The result is ignored on purpose: an end counts even when its number is older than the one
  // known.
  raiseSeq(call, seq);
  finish(call, reason);
};

/**
 * An equal entry keeps its old object, so a repeated event doesn't make selectors see a change.
 */
const putChatCall = (state: CallsState, { chatId, chatType, call }: ChatCall) => {
  const key = chatKey(chatId, chatType);
  if (!isEqual(state.activeByChat[key], call)) state.activeByChat[key] = call;
};

/** Changes the current call, and nothing when the action names another one. */
const onCurrent =
  <P = unknown>(change: (call: CallRecord, payload: OfCall<P>, state: CallsState) => void) =>
  (state: CallsState, { payload }: PayloadAction<OfCall<P>>) => {
    if (state.current?.callId === payload.callId) change(state.current, payload, state);
  };

/** The same for a fact that counts only when nothing newer is known. */
const onNewer = <P>(change: (call: CallRecord, payload: Fact<P>) => void) =>
  onCurrent<P & { seq: number }>((call, payload) => {
    // An accepted fact raises the call's number even if `change` then finds nothing to do.
    if (raiseSeq(call, payload.seq)) change(call, payload);
  });

/** Changes how the current call is arranged; each call starts from the defaults. */
const onView = <P>(change: (view: CallView, payload: OfCall<P>) => void) =>
  onCurrent<P>(({ callId }, payload, state) => {
    // The view is made at the first change, not when the call begins. Until then it may be null or
    // belong to an earlier call.
    if (state.view?.callId !== callId) state.view = { callId, ...DEFAULT_CALL_VIEW };
    change(state.view, payload);
  });

const slice = createSlice({
  name: 'calls',
  initialState,
  reducers: {
    // An ended call can't ring again. A ring for the current call only raises its number, so a
    // repeat doesn't throw an answered call back to 'incoming'. Any other ring is shown only if no
    // other call is going on and it wasn't dismissed.
    incoming(state, { payload: { from, ...ring } }: PayloadAction<Ring>) {
      if (state.recentEnded.includes(ring.callId)) return;
      if (state.current?.callId === ring.callId) {
        raiseSeq(state.current, ring.seq);
      } else if (
        !isBusyWithAnother(state, ring.callId) &&
        !state.dismissedRings.includes(ring.callId)
      ) {
        state.current = newCall({ ...ring, phase: 'incoming', peer: from, callerId: from.userId });
      }
    },

    outgoingStarted(state, { payload }: PayloadAction<PlacedCall>) {
      const { callId, seq, media, chatId, chatType, alreadyActive, grant, startWith } = payload;
      // `dismissedRings` isn't asked here: a ring that was turned away doesn't keep the user from
      // joining that call later.
      if (state.recentEnded.includes(callId) || isBusyWithAnother(state, callId)) return;
      if (state.current?.callId !== callId) {
        // In a chat with one user the chat id is that user's id, which is all that is known of the
        // peer at this point. Other chats have no single peer.
        const peer = chatType === 'user' ? { userId: chatId, name: null, avatar: null } : null;
        state.current = newCall({ callId, phase: 'outgoing', media, chatType, chatId, seq, peer });
      }
      closePreviewOf(state, payload);
      // Read only now, because the lines above may have put a new record in place.
      const call = state.current;
      // Without a time, `ringExpired` leaves the call alone.
      call.ringExpiresAt = null;
      if (alreadyActive) answer(call);
      if (grant) call.grant = grant;
      if (startWith) call.ownMedia = { ...startWith };
      takeRoute(call, payload);
      // `takeAnswer` runs whether or not there are rights; they are taken over only if it accepts
      // this answer.
      if (takeAnswer(call, seq) && payload.rights) takeRights(call, payload.rights);
    },

    peerRinging: onCurrent<{ seq: number }>((call, { seq }) => {
      // Once the call is answered or over, late news of ringing changes nothing, not even the
      // number.
      if (call.phase !== 'outgoing') return;
      call.peerRinging = true;
      raiseSeq(call, seq);
    }),

    systemRingReported: onCurrent((call) => {
      if (call.phase === 'incoming') call.systemRing = true;
    }),

    systemRingLost: onCurrent((call) => {
      if (call.phase === 'incoming') call.systemRing = false;
    }),

    answeredOutside: onCurrent((call) => {
      // The camera is held back until `seen` clears this mark.
      if (call.phase === 'incoming') call.cameraWaits = true;
    }),

    seen: onCurrent((call) => {
      call.cameraWaits = false;
    }),

    acceptGranted: onCurrent<CallRoute & { seq: number; grant: CallGrant | null }>(
      (call, payload, state) => {
        // A grant that arrives after the end must not bring the call back.
        if (call.phase === 'ended') return;
        answer(call);
        closePreviewOf(state, call);
        // Unlike in `outgoingStarted` and `stateSynced`, a null grant replaces the old one here.
        call.grant = payload.grant;
        takeRoute(call, payload);
        takeAnswer(call, payload.seq);
      },
    ),

    accepted: onCurrent<Acceptance & { seq: number }>((call, payload, state) => {
      // The phase is tested first, so the number of an ended call stays as it was.
      if (call.phase === 'ended' || !raiseSeq(call, payload.seq)) return;
      const { by, ownUserId, ownDeviceUuid } = payload;
      // Both the user and the device matter. If user 7 accepts on device B while this is device A
      // of user 7, the ring here is done; if user 9 accepts, it goes on. Without a known own
      // device the answer is no.
      const byOtherDevice =
        ownDeviceUuid !== null && by.userId === ownUserId && by.deviceUuid !== ownDeviceUuid;
      if (call.phase === 'outgoing') answer(call);
      else if (call.phase === 'incoming' && byOtherDevice) answeredElsewhere(state, call.callId);
    }),

    stateSynced(state, { payload }: PayloadAction<Sync>) {
      const { snapshot, grant, ownUserId } = payload;
      const { callId, seq, endReason } = snapshot;
      const call = state.current;
      if (call?.callId !== callId) return;
      // An ended snapshot skips the test of numbers below, since the end of a call is final.
      if (snapshot.state === 'ended') return end(state, callId, seq, endReason ?? 'completed');
      if (call.phase === 'ended' || !takeAnswer(call, seq, grant !== null)) return;

      takeRoute(call, payload);
      if (grant) call.grant = grant;
      if (snapshot.state !== 'active') return;
      // In the call, yet without a grant: another device of this user has answered.
      const isIn = ownUserId !== null && snapshot.members.includes(ownUserId);
      // The grant is looked at first: whoever holds one is in the call on this very device. With
      // own id 7, members 3 and 7, no grant and the phase 'incoming', the ring disappears instead.
      if (grant || call.phase === 'outgoing') answer(call);
      else if (call.phase === 'incoming' && isIn) answeredElsewhere(state, callId);
    },

    p2pFellBack: onCurrent<{ reason: string }>((call, { reason }) => {
      call.p2pFellBack = true;
      call.p2pFallbackReason = reason;
    }),

    ended(state, { payload }: PayloadAction<Fact<{ reason: string }>>) {
      end(state, payload.callId, payload.seq, payload.reason);
    },

    ringExpired: onCurrent<{ now: number }>((call, { now }, state) => {
      // The very moment of expiry counts as over, and a ring without a time never expires this
      // way.
      const isOver = call.ringExpiresAt !== null && now >= call.ringExpiresAt;
      if (call.phase === 'incoming' && isOver) state.current = null;
    }),

    left: onCurrent((call, payload, state) => leave(state)),

    // Blocks later rings and starts for this id, and leaves the current call as it is.
    tombstone(state, { payload }: PayloadAction<OfCall<unknown>>) {
      state.recentEnded = remember(state.recentEnded, payload.callId);
    },

    // Holds back later rings only; one that is on the screen already stays there.
    ringDismissed(state, { payload }: PayloadAction<OfCall<unknown>>) {
      dismissRing(state, payload.callId);
    },

    dismissEnded: onCurrent((call, payload, state) => {
      // A dismissal that comes late can't drop a call that is still running.
      if (call.phase === 'ended') leave(state);
    }),

    /** Follows the answer that it is from. */
    rightsSynced: onCurrent<CallRights & { seq: number }>((call, { seq, ...rights }) => {
      // An equal number passes, because the answer itself may have raised the call to it already.
      // At 12, rights numbered 12 or 13 are taken and 11 is dropped.
      if (seq >= call.seq) takeRights(call, rights);
    }),

    spotlightChanged: onNewer<{ userId: number | null }>((call, { userId }) => {
      call.spotlightUserId = userId;
    }),

    mediaChanged: onNewer<{ media: CallMedia }>((call, { media }) => {
      // A call goes to video and never back through this fact.
      if (media === 'video') call.media = media;
    }),

    /** Pictures flow already; the server's word may come late, or not at all. */
    becameVideo: onCurrent((call) => {
      call.media = 'video';
    }),

    moderatorChanged: onNewer<{ userId: number; moderator: boolean }>(
      (call, { userId, moderator }) => {
        // Taken out first even when adding, so that a repeated fact doesn't list the user twice.
        const others = without(call.moderatorIds, userId);
        call.moderatorIds = moderator ? [...others, userId] : others;
      },
    ),

    participantRemoved: onNewer<{ userId: number }>((call, { userId }) => {
      call.moderatorIds = without(call.moderatorIds, userId);
      if (call.spotlightUserId === userId) call.spotlightUserId = null;
    }),

    /** Unless the user has been let in again since. */
    sentOut(state, { payload: { callId, seq } }: PayloadAction<Fact>) {
      const isIn = state.current?.callId === callId;
      // Measured against the last admission, not the call's newest number. With `letInSeq` 20 and
      // the call at 25, a removal numbered 22 still counts, while 20 or less is from before.
      if (isIn && seq <= state.current!.letInSeq) return;
      dismissRing(state, callId);
      if (isIn) leave(state);
    },

    ownMediaChosen: onCurrent<Partial<OwnMedia>>(({ ownMedia }, { callId, ...choice }) => {
      // Only the given fields change; `callId` is split off above so that it doesn't end up among
      // them.
      Object.assign(ownMedia, choice);
    }),

    // Notices are ordered among themselves: the event that brings one may have raised the call's own.
    noticeRaised: onCurrent<{ seq: number; notice: CallNotice }>((call, { seq, notice }) => {
      // A repeat has an equal number and is dropped too; otherwise it would mute a user who has
      // since turned the microphone on again.
      if (call.notice && call.notice.seq >= seq) return;
      call.notice = notice;
      if (notice.kind === 'muted') call.ownMedia.micOn = false;
    }),

    chatCallStarted(state, { payload }: PayloadAction<ChatCall>) {
      putChatCall(state, payload);
    },

    // The answer speaks only for the chats asked about. If A and B were asked and only B has a
    // call, A loses its entry, B is updated, and C stays untouched.
    chatCallsSynced(state, { payload }: PayloadAction<{ asked: ChatRef[]; calls: ChatCall[] }>) {
      const running = new Set(payload.calls.map((chat) => chatKey(chat.chatId, chat.chatType)));
      for (const { chatId, chatType } of payload.asked) {
        const key = chatKey(chatId, chatType);
        if (!running.has(key)) delete state.activeByChat[key];
      }
      for (const call of payload.calls) putChatCall(state, call);
    },

    chatCallEnded(state, { payload }: PayloadAction<OfCall<unknown>>) {
      for (const key of Object.keys(state.activeByChat) as ChatKey[]) {
        // Matched by call id, so a late end doesn't remove a newer call of the same chat.
        if (state.activeByChat[key]?.callId === payload.callId) delete state.activeByChat[key];
      }
    },

    joinPreviewOpened(state, { payload }: PayloadAction<ChatRef & { media: CallMedia }>) {
      if (state.current && state.current.phase !== 'ended') return;
      // Only an ended call can be left at this point; its last screen gives way to the preview.
      leave(state);
      const { chatId, chatType, media } = payload;
      state.joinPreview = { chatId, chatType, media, micOn: true, camOn: media === 'video' };
    },

    joinPreviewToggled({ joinPreview }, { payload }: PayloadAction<{ what: 'mic' | 'cam' }>) {
      if (!joinPreview) return;
      if (payload.what === 'mic') joinPreview.micOn = !joinPreview.micOn;
      else joinPreview.camOn = !joinPreview.camOn;
    },

    joinPreviewClosed(state) {
      state.joinPreview = null;
    },

    setViewMode: onView<{ mode: CallModePreference | null }>((view, { mode }) => {
      view.modePreference = mode;
    }),

    setViewPage: onView<{ page: number }>((view, { page }) => {
      // Whole and not negative: 2.7 becomes 2 and -1 becomes 0. No upper limit is applied here, as
      // the number of pages isn't known to the state.
      view.page = Math.max(0, Math.floor(page));
    }),

    setPinned: onView<{ participantId: string | null }>((view, { participantId }) => {
      view.pinnedParticipantId = participantId;
      // The pinned mode has nobody to show without a pin, so it goes too. Other preferences stay.
      if (participantId === null && view.modePreference === 'pinned') view.modePreference = null;
    }),

    setHiddenSelf: onView<{ hidden: boolean }>((view, { hidden }) => {
      view.hiddenSelf = hidden;
    }),

    // The list may still be the one of the defaults, so it is replaced, never changed.
    toggleHiddenVideo: onView<{ participantId: string }>((view, { participantId }) => {
      const ids = view.hiddenVideoIds;
      view.hiddenVideoIds = ids.includes(participantId)
        ? without(ids, participantId)
        : [...ids, participantId];
    }),

    setParticipantPanelOpen: onView<{ open: boolean }>((view, { open }) => {
      view.participantPanelOpen = open;
    }),

    setActiveShare: onView<{ participantId: string | null }>((view, { participantId }) => {
      view.activeShareId = participantId;
    }),

    setShareRailCollapsed: onView<{ collapsed: boolean }>((view, { collapsed }) => {
      view.shareRailCollapsed = collapsed;
    }),

    setScreenShareAutoSwitch: onView<{ enabled: boolean }>((view, { enabled }) => {
      view.screenShareAutoSwitch = enabled;
    }),
  },
});

export const callsActions = slice.actions;
/** Those about the calls of chats, and the numbered ones: they may come before the answer that lets this device in. */
export const isCallFact = isAnyOf(
  callsActions.accepted,
  callsActions.mediaChanged,
  callsActions.moderatorChanged,
  callsActions.noticeRaised,
  callsActions.participantRemoved,
  callsActions.peerRinging,
  callsActions.sentOut,
  callsActions.spotlightChanged,
  callsActions.chatCallStarted,
  callsActions.chatCallsSynced,
  callsActions.chatCallEnded,
);
export const callsReducer = slice.reducer;
