import { usePathname } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { openChatFromAbove } from '@/navigation/openFromAbove';
import { clipped } from '@/platform/clipped';
import { useAppDispatch } from '@/store/hooks';
import { useJustOpened } from '@/ui/layout/JustOpened';
import { useMakingWay } from '@/ui/makingWay';
import { theme } from '@/ui/theme';
import { useOneAtATime } from '@/ui/useOneAtATime';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { createCallClock } from './callClock';
import { useCoversScreen } from './callCover';
import { CallGround } from './CallGround';
import { CallHeader } from './CallHeader';
import { CallSelfView } from './CallSelfView';
import { hasMedia } from './callTexts';
import { lazyView } from './lazyView';
import type { CallP2pMediaProps } from './mediaProps';
import { MinimizedBar } from './MinimizedBar';
import { PhaseButtons } from './PhaseButtons';
import { useCallNames } from './useCallNames';
import { useCameraForCall, type CameraHandoff } from './useCameraHandoff';
import { useInAppRing } from './useInAppRing';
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
import { ensureP2pSession } from '../p2p/session';
import { CallLiveMedia } from '../room/CallLiveMedia';
import { loadRoomClient } from '../room/client';
import { callsActions } from '../slice';
import { PictureShade } from '../stage/PictureShade';
import type { CallRecord } from '../types';

const useLiveMedia = lazyView('callOverlay.media-load', async () => {
  await loadRoomClient();
  return CallLiveMedia;
});

interface CurrentCallProps {
  call: CallRecord;
  camera: CameraHandoff;
}

/** How sound and pictures travel now; null while they don't yet, or no longer. */
const wayOfMedia = (call: CallRecord, isCameraFree: boolean) => {
  if (call.phase !== 'active') return null;
  if (isDirect(call)) return 'direct';
  return call.grant && isCameraFree ? 'room' : null;
};

/** One call, from its first ring until it is closed. Mounted anew for each. */
export function CurrentCall({ call, camera }: CurrentCallProps) {
  const { callId, phase, media, chatType } = call;
  const dispatch = useAppDispatch();
  const path = usePathname();
  const insets = useSafeAreaInsets();
  const names = useCallNames(call);
  const [isMinimized, setMinimized] = useState(false);
  useEffect(() => calledAgain.subscribe(() => setMinimized(false)), []);
  useMakingWay(() => setMinimized(true), phase !== 'incoming');
  const [clock] = useState(createCallClock);

  const isActive = phase === 'active';
  const ringsHere = useInAppRing(call);
  const isShown = phase !== 'incoming' || ringsHere;
  const isFull = isShown && !isMinimized;

  const [answer, isAnswering] = useOneAtATime(() => dispatch(acceptCall(callId)));
  const isEngaged = isActive || phase === 'outgoing' || isAnswering;

  useSoundDuringCall(isEngaged);
  useCameraForCall((isActive || isAnswering) && call.ownMedia.camOn, isActive, camera);
  useKeepAwakeDuringCall(phase);
  useKeyboardDownDuringCall(phase, (isShown || call.systemRing) && !isMinimized);
  useCoversScreen(isFull);
  const justOpened = useJustOpened(phase);

  const isTalking = isActive && hasMedia(call);
  useEffect(() => (isTalking ? clock.run() : undefined), [isTalking, clock]);

  // Also while it rings and for a direct call, which may need it at any time: without it, a call has no controls.
  const LiveMedia = useLiveMedia();
  const way = wayOfMedia(call, camera.isFree);
  const startsLink = way === 'direct' && camera.isFree;
  useEffect(() => {
    if (startsLink) dispatch(ensureP2pSession(callId));
  }, [startsLink, callId, dispatch]);

  // A countdown of the media views may hang on one of them.
  const steps = useStableFunctions({
    onMinimize: () => setMinimized(true),
    onOpenChat: () => openChatFromAbove(path, call),
    onHangup: () => void dispatch(hangupCall(callId)),
  });
  const close = () => dispatch(callsActions.dismissEnded({ callId }));

  if (!isShown) return null;

  const showsSelf =
    phase === 'outgoing' && media === 'video' && call.ownMedia.camOn && !isMinimized;
  const holdsCamera = showsSelf && !camera.isFree;
  const hasPictures = way !== null && (media === 'video' || chatType === 'group');
  const bottomHostStyle = [styles.bottom, { bottom: insets.bottom + theme.space.xl }];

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
        way={way}
        LiveMedia={LiveMedia}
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
  way: ReturnType<typeof wayOfMedia>;
  LiveMedia: ReturnType<typeof useLiveMedia>;
  /** Shown until the call has controls of its media. */
  children: ReactNode;
}

const Media = ({ call, way, LiveMedia, children, ...frame }: MediaProps) => {
  const { callId, media, chatType, systemRing } = call;
  if (way === 'direct') return <CallP2pMedia callId={callId} media={media} {...frame} />;
  if (way === null || !LiveMedia) return children;
  const isGroup = chatType === 'group';
  return <LiveMedia {...{ callId, media, isGroup, systemUi: systemRing }} {...frame} />;
};

/** Of the phase's buttons, with the room below them. */
const BUTTONS_HEIGHT = 116;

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
