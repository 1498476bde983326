/**
 * A list that moves by itself below a resting finger leaves its press alone, as on a phone. The browser's version
 * takes any scroll for a drag, so it sees only those that a finger or the wheel began.
 */
let isDragged = false;

const handlers = {
  pointerdown: () => {
    isDragged = false;
  },
  // The browser has taken the finger to scroll with it.
  pointercancel: () => {
    isDragged = true;
  },
  wheel: () => {
    isDragged = true;
  },
  scroll: (event: Event) => {
    // Everybody else is called by the name that they listen to.
    if (event.isTrusted && !isDragged) Object.defineProperty(event, 'type', { value: 'moved' });
  },
};

for (const [name, handler] of Object.entries(handlers)) {
  window.addEventListener(name, handler, { capture: true, passive: true });
}
