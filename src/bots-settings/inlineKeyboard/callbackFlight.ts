// Which buttons wait for their bot. It outlives the keyboards on screen, which come and go with the list.

/** Counted in the keyboard as it is drawn. */
export interface ButtonPosition {
  row: number;
  col: number;
}

const inFlight = new Map<number, ButtonPosition>();
const listeners = new Set<() => void>();
const tell = () => listeners.forEach((listener) => listener());

/** False when a button of the message is waiting already. */
export const beginCallback = (messageId: number, position: ButtonPosition) => {
  if (inFlight.has(messageId)) return false;
  inFlight.set(messageId, position);
  tell();
  return true;
};

export const endCallback = (messageId: number) => {
  if (inFlight.delete(messageId)) tell();
};

export const inFlightButton = (messageId: number) => inFlight.get(messageId);

export const subscribeFlight = (listener: () => void) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};
