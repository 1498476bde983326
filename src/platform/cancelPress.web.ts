function swallow(event: MouseEvent) {
  // That of a keyboard or a screen reader.
  if (!event.detail) return;
  event.stopPropagation();
  event.preventDefault();
}

/** Call it when a drag begins: browsers would press what lies under the mouse when it is let go. */
export function cancelPress() {
  document.addEventListener('click', swallow, { capture: true, once: true });
  const forget = () => document.removeEventListener('click', swallow, { capture: true });
  document.addEventListener('pointerdown', forget, { capture: true, once: true });
}
