/** How a take ends. */
export interface Release {
  cancelled: boolean;
  /** Without the user asking for it. */
  interrupted: boolean;
  /** Without a review. */
  sendNow: boolean;
}

interface HoldHost {
  canStart(): boolean;
  /** True from the moment in which `start` is called until the take is finished or could not start. */
  isRecordingActive(): boolean;
  isFinalizing(): boolean;
  isPressHeld(): boolean;
  start(): Promise<unknown>;
  finalize(keep: boolean, interrupted: boolean, sendNow: boolean): void;
  /** A start is under way, or a press waits. */
  onWindow(isEngaged: boolean): void;
}

/**
 * Keeps presses and releases in order while a microphone takes its time: a release during a start ends the
 * take once it runs, and a press during a finish starts the next one if it is still held then.
 */
export const createVoiceHoldMachine = (host: HoldHost) => {
  let isStarting = false;
  let pendingRelease: Release | null = null;
  let isPressQueued = false;
  let isReportedEngaged = false;

  const isEngaged = () => isStarting || isPressQueued;

  const report = () => {
    if (isEngaged() === isReportedEngaged) return;
    isReportedEngaged = isEngaged();
    host.onWindow(isReportedEngaged);
  };

  const finalize = ({ cancelled, interrupted, sendNow }: Release) =>
    host.finalize(!cancelled, interrupted, sendNow);

  const settled = () => {
    isStarting = false;
    const ending = pendingRelease;
    pendingRelease = null;
    const isRunning = host.isRecordingActive();
    if (ending && isRunning) finalize(ending);
    else if (isPressQueued) {
      isPressQueued = false;
      if (!isRunning && host.isPressHeld()) return press();
    }
    report();
  };

  const press = () => {
    if (!host.canStart()) return report();
    if (isStarting) {
      // The finger is back before the microphone was on: the take goes on.
      pendingRelease = null;
      isPressQueued = host.isPressHeld();
    } else if (host.isFinalizing()) {
      isPressQueued = true;
    } else if (!host.isRecordingActive()) {
      isStarting = true;
      pendingRelease = null;
      report();
      void host.start().then(settled, settled);
    }
    report();
  };

  return {
    press,

    release(cancelled: boolean, interrupted = false, sendNow = false) {
      const release = { cancelled, interrupted, sendNow };
      if (isStarting) {
        isPressQueued = false;
        pendingRelease = release;
      } else if (isPressQueued) {
        isPressQueued = false;
      } else if (host.isRecordingActive()) {
        finalize(release);
      }
      report();
    },

    /** At the very end of each finish. */
    onFreed() {
      if (!isPressQueued) return;
      isPressQueued = false;
      press();
    },

    hasQueuedPress: () => isPressQueued,
    isEngaged,
  };
};
