import { useCallback, useEffect, useRef, useState } from 'react';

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
export const useCameraForCall = (isOn: boolean, { onHoldingChange }: CameraHandoff) => {
  useEffect(() => {
    if (!isOn) return;
    const wasInUse = lendCamera(true);
    if (wasInUse) {
      onHoldingChange(true);
      onHoldingChange(false);
    }
    return () => void lendCamera(false);
  }, [isOn, onHoldingChange]);
};

export type CameraHandoff = ReturnType<typeof useCameraHandoff>;
