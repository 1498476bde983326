/** Rings that were called off by a push, for the app in case it runs. */
type Listener = (callId: string) => void;

let listener: Listener | undefined;

export const onRingCancelled = (next: Listener) => {
  listener = next;
};

export const ringCancelled = (callId: string) => listener?.(callId);
