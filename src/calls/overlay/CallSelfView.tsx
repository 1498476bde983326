/*
 * Shows the user's own front camera and tells the owner for how long it is held. Being active
 * leads first to the question for permission, if there is none yet, and once it is granted to the
 * picture. Until then nothing is drawn and the camera counts as not held.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { StyleSheet } from 'react-native';

import { warnBg } from '@/lib/warnBg';
import { useCameraPermission } from '@/platform/camera/cameraPermissions';
import { CameraView } from '@/platform/camera/CameraView';
import { useIsInForeground } from '@/ui/useIsInForeground';

interface CallSelfViewProps {
  active: boolean;
  /** True while it has the camera, which nobody else can open then. */
  onHoldingChange?: (isHolding: boolean) => void;
}

/** How the others are going to see the user. */
export function CallSelfView({ active, onHoldingChange }: CallSelfViewProps) {
  const [permission, ask] = useCameraPermission();
  const isInForeground = useIsInForeground();
  const hasAsked = useRef(false);
  // Asks once per active spell, so a refusal doesn't bring the question up again. While the
  // permission is still unknown, granted isn't false and nothing is asked; the effect runs again
  // when it is known.
  useEffect(() => {
    if (!active) hasAsked.current = false;
    const mayAsk = permission?.granted === false && permission.canAskAgain;
    if (!active || hasAsked.current || !mayAsk) return;
    hasAsked.current = true;
    void ask();
  }, [active, permission, ask]);

  const isHolding = active && permission?.granted === true;
  // Reads the latest callback without being a dependency: a new function from the owner would
  // otherwise report false and true again in the middle.
  const tell = useEffectEvent((holds: boolean) => onHoldingChange?.(holds));
  useEffect(() => {
    if (!isHolding) return;
    tell(true);
    // Runs on unmounting, too, so an owner that was told true is told false in the end.
    return () => tell(false);
  }, [isHolding]);

  if (!isHolding) return null;
  return (
    <CameraView
      isActive={isInForeground}
      facing="front"
      mode="picture"
      onError={(error) => warnBg('call.selfView', error)}
      style={StyleSheet.absoluteFill}
    />
  );
}
