// Which buttons wait for their bot. It outlives the keyboards on screen, which come and go with the list.

import { createListeners } from '@/lib/listeners';

/** Counted in the keyboard as it is drawn. */
export interface ButtonPosition {
  row: number;
  col: number;
}

const inFlight = new Map<number, ButtonPosition>();
const { subscribe, tell } = createListeners();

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

export const subscribeFlight = subscribe;
