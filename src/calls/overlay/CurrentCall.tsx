/*
 * Carries one call through its phases and decides what is on the screen: the full call, the
 * minimized bar or nothing. The phase comes from the store, while being minimized, the clock and a
 * running answer are local and vanish with the call. From these a few flags are derived, which
 * switch sound, camera and wakefulness and start the media. The media wait until the camera is
 * free, because the self view of an outgoing call may still have it. Then Media picks the direct
 * link or the room and shows the phase's buttons as long as there is neither.
 */
import { usePathname } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { openChatFromAbove } from '@/navigation/openFromAbove';
import { clipped } from '@/platform/clipped';
import { useAppDispatch, useAppStore } from '@/store/hooks';
import { useJustOpened } from '@/ui/layout/JustOpened';
import { useMakingWay } from '@/ui/makingWay';
import { theme } from '@/ui/theme';
import { useIsInForeground } from '@/ui/useIsInForeground';
import { useOneAtATime } from '@/ui/useOneAtATime';

import { createCallClock } from './callClock';
import { useCoversScreen } from './callCover';
import { CallGround } from './CallGround';
import { CallHeader } from './CallHeader';
import { CallSelfView } from './CallSelfView';
import { hasMedia } from './callTexts';
import type { CallP2pMediaProps } from './mediaProps';
import { MinimizedBar } from './MinimizedBar';
import { PhaseButtons } from './PhaseButtons';
import { useCallNames } from './useCallNames';
import { useCameraForCall, type CameraHandoff } from './useCameraHandoff';
import { useInAppRing } from './useInAppRing';
import { ensureCallMedia, useCallRoom } from '../callMedia';
import { isDirect } from '../callRecord';
import { acceptCall } from '../control/acceptCall';
import { hangupCall } from '../control/leaving';
import { calledAgain } from '../control/startCall';
import {
  useKeepAwakeDuringCall,
  useKeyboardDownDuringCall,
  useSoundDuringCall,
} from '../devices/duringCall';
import { CallP2pMedia } from '../p2p/CallP2pMedia';
import { showCall } from '../p2p/session';
import { CallLiveMedia } from '../room/CallLiveMedia';
import { loadRoomClient } from '../room/client';
import { callsActions } from '../slice';
import { PictureShade } from '../stage/PictureShade';
import type { CallRecord } from '../types';

interface CurrentCallProps {
  call: CallRecord;
  camera: CameraHandoff;
}

/** One call, from its first ring until it is closed. Mounted anew for each. */
export function CurrentCall({ call, camera }: CurrentCallProps) {
  const { callId, phase, media, chatType } = call;
  const dispatch = useAppDispatch();
  const store = useAppStore();
  const path = usePathname();
  const insets = useSafeAreaInsets();
  const names = useCallNames(call);
  const [isMinimized, setMinimized] = useState(false);
  // Calling again brings a minimized call back to its full size.
  useEffect(() => calledAgain.subscribe(() => setMinimized(false)), []);
  // An incoming call isn't minimized here: it has still to be answered or rejected.
  useMakingWay(() => setMinimized(true), phase !== 'incoming');
  // The function itself is passed, so that React calls it for the first render and one clock lasts
  // as long as the call is mounted.
  const [clock] = useState(createCallClock);

  const isActive = phase === 'active';
  const ringsHere = useInAppRing(call);
  // An incoming call that doesn't ring in the app draws nothing, yet the hooks here go on working
  // for it. That is why the early return comes after all of them.
  const isShown = phase !== 'incoming' || ringsHere;
  const isFull = isShown && !isMinimized;

  const [answer, isAnswering] = useOneAtATime(() => dispatch(acceptCall(callId)));
  // Answering counts already, before the phase becomes active, so that sound is ready when the
  // call begins.
  const isEngaged = isActive || phase === 'outgoing' || isAnswering;

  useSoundDuringCall(isEngaged);
  useCameraForCall((isActive || isAnswering) && call.ownMedia.camOn, isActive, camera);
  useKeepAwakeDuringCall(phase);
  useKeyboardDownDuringCall(phase, (isShown || call.systemRing) && !isMinimized);
  useCoversScreen(isFull);
  const justOpened = useJustOpened(phase);

  const isTalking = isActive && hasMedia(call);
  // What run returns serves as the cleanup, which comes when the talk ends or the call is
  // unmounted.
  useEffect(() => (isTalking ? clock.run() : undefined), [isTalking, clock]);

  // Ahead of time; whoever needs it asks until it has come.
  useEffect(() => void loadRoomClient().catch(() => {}), []);
  const room = useCallRoom();
  const isInFront = useIsInForeground();
  // Waits for the self view to let go of the camera and, if the call has cameraWaits, for the app
  // to be in front. When this turns false later, the effect only returns: media that have started
  // aren't stopped here.
  const startsMedia = isActive && camera.isFree && (isInFront || !call.cameraWaits);
  useEffect(() => {
    if (!startsMedia) return;
    dispatch(showCall(callId));
    ensureCallMedia(store, callId);
  }, [startsMedia, callId, dispatch, store]);

  const steps = {
    onMinimize: () => setMinimized(true),
    onOpenChat: () => openChatFromAbove(path, call),
    onHangup: () => void dispatch(hangupCall(callId)),
  };
  // For a call that has ended: the minimized bar gets this in place of the way back to the full
  // screen.
  const close = () => dispatch(callsActions.dismissEnded({ callId }));

  if (!isShown) return null;

  // Only until the call is taken: from then on the media show the user's picture. Minimizing takes
  // the self view away and thereby frees the camera.
  const showsSelf =
    phase === 'outgoing' && media === 'video' && call.ownMedia.camOn && !isMinimized;
  // showsSelf only says that the picture is wanted. Without permission the self view stays empty
  // and leaves the camera alone, and the header can keep its large avatar.
  const holdsCamera = showsSelf && !camera.isFree;
  const isLinked = isActive && isDirect(call);
  // Makes the header compact. A group has tiles even in an audio call; an audio call between two
  // has no pictures and keeps the large header.
  const hasPictures = (isLinked || room !== null) && (media === 'video' || chatType === 'group');
  // Shared by the phase's buttons and the controls of the media, so that they stand in the same
  // place when one takes over from the other.
  const bottomHostStyle = [styles.bottom, { bottom: insets.bottom + theme.space.xl }];

  // A dialog only at full size: as a modal one, the minimized bar would shut assistive technology
  // out of the app below.
  return (
    <View
      {...(isFull && { role: 'dialog', 'aria-modal': true, 'aria-label': names.title })}
      {...justOpened}
      style={[styles.root, isMinimized && styles.passing]}
    >
      {isFull && <StatusBar style="light" />}
      {isFull && <CallGround avatar={names.avatar} />}
      {showsSelf && <CallSelfView active onHoldingChange={camera.onHoldingChange} />}
      {holdsCamera && <PictureShade at="bottom" height={insets.bottom + BUTTONS_HEIGHT} />}
      <Media
        {...steps}
        call={call}
        isLinked={isLinked}
        room={room}
        minimized={isMinimized}
        bottomHostStyle={bottomHostStyle}
        peerName={names.title}
        peerAvatar={names.avatar}
      >
        <PhaseButtons
          call={call}
          isMinimized={isMinimized}
          isAnswering={isAnswering}
          onAnswer={() => void answer()}
          style={bottomHostStyle}
        />
      </Media>
      {isFull ? (
        <CallHeader
          call={call}
          names={names}
          clock={clock}
          isCompact={holdsCamera || hasPictures}
        />
      ) : (
        <MinimizedBar
          call={call}
          title={names.title}
          clock={clock}
          onPress={phase === 'ended' ? close : () => setMinimized(false)}
          onHangup={steps.onHangup}
        />
      )}
    </View>
  );
}

interface MediaProps extends Omit<CallP2pMediaProps, 'callId' | 'media'> {
  call: CallRecord;
  /** Directly with the other device. */
  isLinked: boolean;
  room: ReturnType<typeof useCallRoom>;
  /** Shown until the call has controls of its media. */
  children: ReactNode;
}

/**
 * The order matters: a direct link wins over a room. With neither, the children stay, so the
 * buttons vanish just when the media bring their own controls. The rest of the props goes on to
 * either kind unchanged.
 */
const Media = ({ call, isLinked, room, children, ...frame }: MediaProps) => {
  const { callId, media, chatType, systemRing } = call;
  if (isLinked) return <CallP2pMedia callId={callId} media={media} {...frame} />;
  if (!room) return children;
  const isGroup = chatType === 'group';
  return <CallLiveMedia {...{ room, callId, media, isGroup, systemUi: systemRing }} {...frame} />;
};

/** Of the phase's buttons, with the room below them. */
const BUTTONS_HEIGHT = 116;

/**
 * 'passing' keeps the minimized root from swallowing touches: it still covers the whole screen,
 * but only its children can be pressed.
 */
const styles = StyleSheet.create({
  // Small tiles that wait to be scrolled to lie beyond the edge, and would make a browser's page wider.
  root: { ...StyleSheet.absoluteFill, ...clipped, zIndex: 1000, elevation: 1000 },
  passing: { pointerEvents: 'box-none' },
  bottom: {
    position: 'absolute',
    left: 0,
    right: 0,
    flexDirection: 'row',
    justifyContent: 'center',
    gap: theme.space.xl,
    pointerEvents: 'box-none',
  },
});
