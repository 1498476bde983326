function swallow(event: Event) {
  event.stopPropagation();
  event.preventDefault();
}

/** Call it when a drag begins: browsers would press what lies under the mouse when it is let go. */
export function cancelPress() {
  document.addEventListener('click', swallow, { capture: true, once: true });
  const forget = () => document.removeEventListener('click', swallow, { capture: true });
  document.addEventListener('pointerdown', forget, { capture: true, once: true });
}
