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

const keepFocus = (event: MouseEvent) => event.preventDefault();

/** Call it when a touch begins that isn't meant: browsers would also take the focus from where the user types. */
export function ignoreTouch() {
  cancelPress();
  window.addEventListener('mousedown', keepFocus, { once: true });
  const forget = () => window.removeEventListener('mousedown', keepFocus);
  document.addEventListener('pointerdown', forget, { capture: true, once: true });
}
