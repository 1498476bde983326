/** On the way down: text fields keep their keys to themselves. */
const FIRST = { capture: true };

let handlers: { handle: () => void }[] = [];

function onKeyDown(event: KeyboardEvent) {
  // Within a word that is still being composed it belongs to the keyboard.
  if (event.key === 'Escape' && !event.isComposing) handlers.at(-1)?.handle();
}

/** Escape stands for the back key. */
export function onHardwareBack(handler: () => void) {
  const entry = { handle: handler };
  if (!handlers.length) document.addEventListener('keydown', onKeyDown, FIRST);
  handlers.push(entry);
  return () => {
    handlers = handlers.filter((other) => other !== entry);
    if (!handlers.length) document.removeEventListener('keydown', onKeyDown, FIRST);
  };
}

export const onEscape = onHardwareBack;
