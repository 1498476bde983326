let handlers: { handle: () => void }[] = [];

function onKeyDown(event: KeyboardEvent) {
  if (event.key === 'Escape') handlers.at(-1)?.handle();
}

/** Escape stands for the back key. */
export function onHardwareBack(handler: () => void) {
  const entry = { handle: handler };
  if (!handlers.length) document.addEventListener('keydown', onKeyDown);
  handlers.push(entry);
  return () => {
    handlers = handlers.filter((other) => other !== entry);
    if (!handlers.length) document.removeEventListener('keydown', onKeyDown);
  };
}
