import { usePathname } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { openChatFromAbove } from '@/navigation/openFromAbove';
import { useAppDispatch } from '@/store/hooks';
import { useJustOpened } from '@/ui/layout/JustOpened';
import { theme } from '@/ui/theme';
import { useOneAtATime } from '@/ui/useOneAtATime';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { createCallClock } from './callClock';
import { useCoversScreen } from './callCover';
import { CallGround } from './CallGround';
import { CallHeader } from './CallHeader';
import { CallSelfView } from './CallSelfView';
import { hasMedia } from './callTexts';
import { LiveSurface, P2pSurface } from './mediaViews';
import { MinimizedBar } from './MinimizedBar';
import { PhaseButtons } from './PhaseButtons';
import { useCallNames } from './useCallNames';
import { useCameraForCall, type CameraHandoff } from './useCameraHandoff';
import { useInAppRing } from './useInAppRing';
import { acceptCall } from '../control/acceptCall';
import { hangupCall } from '../control/leaving';
import { calledAgain } from '../control/startCall';
import { useKeepAwakeDuringCall } from '../devices/useKeepAwakeDuringCall';
import { useKeyboardDownDuringCall } from '../devices/useKeyboardDownDuringCall';
import { useSoundDuringCall } from '../devices/useSoundDuringCall';
import { ensureP2pSession, requireSfuTransport } from '../p2p/session';
import { selectCallTransportOf } from '../selectors';
import { callsActions } from '../slice';
import { PictureShade } from '../stage/PictureShade';
import type { CallRecord } from '../types';

interface CurrentCallProps {
  call: CallRecord;
  camera: CameraHandoff;
}

/** One call, from its first ring until it is closed. Mounted anew for each. */
export function CurrentCall({ call, camera }: CurrentCallProps) {
  const { callId, phase, media, chatType, grant, startWith } = call;
  const dispatch = useAppDispatch();
  const path = usePathname();
  const insets = useSafeAreaInsets();
  const names = useCallNames(call);
  const [isMinimized, setMinimized] = useState(false);
  useEffect(() => calledAgain.subscribe(() => setMinimized(false)), []);
  const [clock] = useState(createCallClock);

  const isActive = phase === 'active';
  const isP2p = selectCallTransportOf(call) === 'p2p';
  const ringsHere = useInAppRing(call);
  const isShown = phase !== 'incoming' || ringsHere;
  const isFull = isShown && !isMinimized;

  const [answer, isAnswering] = useOneAtATime(() => dispatch(acceptCall(callId)));
  const isEngaged = isActive || phase === 'outgoing' || isAnswering;

  useSoundDuringCall(isEngaged);
  useCameraForCall((isActive || isAnswering) && call.ownMedia.camOn, isActive, camera);
  useKeepAwakeDuringCall(phase);
  useKeyboardDownDuringCall(phase, isShown || call.systemRing, isMinimized);
  useCoversScreen(isFull);
  const justOpened = useJustOpened(phase);

  const isTalking = isActive && hasMedia(call);
  useEffect(() => (isTalking ? clock.run() : undefined), [isTalking, clock]);

  const startsP2p = isActive && isP2p && camera.isFree;
  useEffect(() => {
    if (startsP2p) dispatch(ensureP2pSession(callId));
  }, [startsP2p, callId, dispatch]);

  // A countdown of the media views may hang on one of them.
  const steps = useStableFunctions({
    minimize: () => setMinimized(true),
    openChat() {
      setMinimized(true);
      openChatFromAbove(path, call);
    },
    hangup: () => void dispatch(hangupCall(callId)),
  });
  const close = () => dispatch(callsActions.dismissEnded({ callId }));

  if (!isShown) return null;

  const showsSelf =
    phase === 'outgoing' && media === 'video' && startWith?.camOn !== false && !isMinimized;
  const holdsCamera = showsSelf && !camera.isFree;

  const bottomHostStyle = [styles.bottom, { bottom: insets.bottom + theme.space.xl }];
  const buttons = (
    <PhaseButtons
      call={call}
      isMinimized={isMinimized}
      isAnswering={isAnswering}
      onAnswer={() => void answer()}
      style={bottomHostStyle}
    />
  );

  const mediaProps = {
    callId,
    media,
    minimized: isMinimized,
    bottomHostStyle,
    onMinimize: steps.minimize,
    onOpenChat: steps.openChat,
    onHangup: steps.hangup,
    peerName: names.title,
    peerAvatar: names.avatar,
  };
  const showsLive = isActive && !isP2p && grant !== null && camera.isFree;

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
      {isActive && isP2p ? (
        <P2pSurface
          fallback={buttons}
          props={mediaProps}
          onLoadFailed={() => dispatch(requireSfuTransport(callId, 'surface-load-failed'))}
        />
      ) : showsLive ? (
        <LiveSurface
          fallback={buttons}
          props={{
            ...mediaProps,
            url: grant.url,
            token: grant.token,
            isGroup: chatType === 'group',
            onPeerLeft: steps.hangup,
            systemUi: call.systemRing,
            startWithMicMuted: !call.ownMedia.micOn,
            startWithCameraOff: !call.ownMedia.camOn,
          }}
        />
      ) : (
        buttons
      )}
      {isFull ? (
        <CallHeader
          call={call}
          names={names}
          clock={clock}
          isCompact={
            holdsCamera ||
            (isActive && isP2p && media === 'video') ||
            (showsLive && (media === 'video' || chatType === 'group'))
          }
        />
      ) : (
        <MinimizedBar
          call={call}
          title={names.title}
          clock={clock}
          onPress={phase === 'ended' ? close : () => setMinimized(false)}
          onHangup={steps.hangup}
        />
      )}
    </View>
  );
}

/** Of the phase's buttons, with the room below them. */
const BUTTONS_HEIGHT = 116;

const styles = StyleSheet.create({
  // Small tiles that wait to be scrolled to lie beyond the edge, and would make a browser's page wider.
  root: { ...StyleSheet.absoluteFill, zIndex: 1000, elevation: 1000, overflow: 'hidden' },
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
