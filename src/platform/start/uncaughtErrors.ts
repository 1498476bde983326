import { traceOf } from './traceOf';

type Handle = (error: unknown) => void;

interface Engine {
  ErrorUtils?: { setGlobalHandler(handler: Handle): void };
  HermesInternal?: {
    enablePromiseRejectionTracker?(options: {
      allRejections: boolean;
      onUnhandled(id: number, reason: unknown): void;
    }): void;
  };
}

/** Takes over every error that nobody catches; without a handler such an error ends the app. */
export const onUncaughtError = (handle: Handle) => {
  const { ErrorUtils, HermesInternal } = globalThis as Engine;
  const noteAndHandle = (error: unknown) => {
    // The phone's log: before somebody has signed in, an error shows nowhere else.
    console.warn(traceOf(error));
    handle(error);
  };
  ErrorUtils?.setGlobalHandler(noteAndHandle);
  // React Native watches promises only while the app is developed.
  HermesInternal?.enablePromiseRejectionTracker?.({
    allRejections: true,
    onUnhandled: (_id, reason) => noteAndHandle(reason),
  });
};
