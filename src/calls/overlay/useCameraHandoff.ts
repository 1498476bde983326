import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';

import { lendCamera } from '@/platform/camera/newestCamera';

/** A camera that has been let go of needs a moment until somebody else can open it. */
export const CAMERA_HANDOFF_MS = 250;

/** Between the preview of one's own camera and the call's media, which both want it. */
export const useCameraHandoff = () => {
  const [isFree, setFree] = useState(true);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const onHoldingChange = useCallback((isHolding: boolean) => {
    clearTimeout(timer.current);
    if (isHolding) setFree(false);
    else timer.current = setTimeout(() => setFree(true), CAMERA_HANDOFF_MS);
  }, []);
  return { isFree, onHoldingChange };
};

/** While the call has the camera, or is about to open it, no view below keeps it. */
export const useCameraForCall = (isOn: boolean, isActive: boolean, camera: CameraHandoff) => {
  // Media that run already don't wait for it, and must not be stopped.
  const awaitCamera = useEffectEvent(() => {
    if (isActive) return;
    camera.onHoldingChange(true);
    camera.onHoldingChange(false);
  });
  useEffect(() => {
    if (!isOn) return;
    const wasInUse = lendCamera(true);
    if (wasInUse) awaitCamera();
    return () => void lendCamera(false);
  }, [isOn]);
};

export type CameraHandoff = ReturnType<typeof useCameraHandoff>;
