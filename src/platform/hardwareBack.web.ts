/** On the way down: text fields keep their keys to themselves. */
const FIRST = { capture: true };

interface Entry {
  handle: () => void;
  hearsBack: boolean;
}
let handlers: Entry[] = [];
let tellWanted = () => {};

function onKeyDown(event: KeyboardEvent) {
  // Within a word that is still being composed it belongs to the keyboard.
  if (event.key === 'Escape' && !event.isComposing) handlers.at(-1)?.handle();
}

function listen(entry: Entry, isBeneath = false) {
  if (!handlers.length) document.addEventListener('keydown', onKeyDown, FIRST);
  handlers = isBeneath ? [entry, ...handlers] : [...handlers, entry];
  tellWanted();
  return () => {
    handlers = handlers.filter((other) => other !== entry);
    if (!handlers.length) document.removeEventListener('keydown', onKeyDown, FIRST);
  };
}

/** Escape and the browser's own back button stand for the back key. */
export const onHardwareBack = (handle: () => void) => listen({ handle, hearsBack: true });

export const onHardwareBackBeneath = (handle: () => void) =>
  listen({ handle, hearsBack: true }, true);

export const onEscape = (handle: () => void) => listen({ handle, hearsBack: false });

/** Who gets the next press of the browser's back button instead of the router: anybody, before it leaves the app. */
export const backHandler = (wouldLeaveApp: boolean) =>
  handlers.findLast(({ hearsBack }) => hearsBack || wouldLeaveApp)?.handle;

/** Is called whenever somebody else wants that press. */
export const onBackWanted = (tell: () => void) => void (tellWanted = tell);
