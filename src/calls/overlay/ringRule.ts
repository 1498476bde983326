/** So long the phone's own call screen has to take a ring before the app rings by itself. */
export const RING_SURFACE_GRACE_MS = 3000;

interface Ring {
  /** The phone's call screen rings now. */
  systemRing: boolean;
  /** It has rung for this call. */
  sawSystemRing: boolean;
  /** This device can be rung by it. */
  voipRingExpected: boolean;
  graceElapsed: boolean;
}

export const showInAppRing = ({
  systemRing,
  sawSystemRing,
  voipRingExpected,
  graceElapsed,
}: Ring) => !systemRing && (sawSystemRing || !voipRingExpected || graceElapsed);
