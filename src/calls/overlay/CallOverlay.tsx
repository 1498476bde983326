import { useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';

import { useAppSelector } from '@/store/hooks';
import { DOUBLE_PRESS_MS } from '@/ui/doublePress';
import { useDismissActionSheet } from '@/ui/sheet';
import { useLingering } from '@/ui/useLingering';

import { callCover } from './callCover';
import { CallJoinPreview } from './CallJoinPreview';
import { CurrentCall } from './CurrentCall';
import { useCameraHandoff } from './useCameraHandoff';

/** Above every screen: the call that this device takes part in or that rings here. */
export function CallOverlay() {
  const call = useAppSelector(({ calls }) => calls.current);
  const preview = useAppSelector(({ calls }) => calls.joinPreview);
  const camera = useCameraHandoff();
  const covers = useSyncExternalStore(callCover.subscribe, callCover.get);
  const justUncovered = useLingering(covers, DOUBLE_PRESS_MS) && !covers;
  const justGone = useLingering(call !== null, DOUBLE_PRESS_MS) && !call;
  const dismissSheet = useDismissActionSheet();
  useEffect(() => {
    if (covers) dismissSheet();
  }, [covers, dismissSheet]);

  return (
    <>
      {/* Whoever presses twice to leave a call, or its bar, means nothing that lies below. */}
      {(justUncovered || justGone) && <View style={styles.catch} />}
      {call && <CurrentCall key={call.callId} call={call} camera={camera} />}
      {!call && preview && (
        <CallJoinPreview preview={preview} onHoldingChange={camera.onHoldingChange} />
      )}
    </>
  );
}

const styles = StyleSheet.create({
  catch: { ...StyleSheet.absoluteFill, zIndex: 1000, elevation: 1000 },
});
