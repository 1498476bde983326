import { useLayoutEffect } from 'react';

/**
 * React Native's browser version walks up the whole page for the place of each view that changes its size: in an
 * open chat that takes longer than what is drawn.
 */
const placeOf = (element) => {
  const { offsetLeft, offsetTop, offsetParent, parentElement } = element;
  if (offsetParent !== parentElement) {
    return [offsetLeft - parentElement.offsetLeft, offsetTop - parentElement.offsetTop];
  }
  const { clientLeft, clientTop, scrollLeft, scrollTop } = parentElement;
  return [offsetLeft + clientLeft - scrollLeft, offsetTop + clientTop - scrollTop];
};

const handlers = new WeakMap();

const tell = (element) => {
  const handle = handlers.get(element);
  if (!handle || !element.isConnected) return;
  const [x, y] = placeOf(element);
  const layout = { x, y, width: element.offsetWidth, height: element.offsetHeight };
  handle({ nativeEvent: { layout, target: element }, timeStamp: Date.now() });
};

const observer = new ResizeObserver((entries) =>
  // Whatever they change would else be measured once more before the page is drawn.
  setTimeout(() => entries.forEach(({ target }) => tell(target))),
);

export default function useElementLayout(ref, onLayout) {
  useLayoutEffect(() => {
    if (ref.current) handlers.set(ref.current, onLayout);
  }, [ref, onLayout]);

  const isAwaited = typeof onLayout === 'function';
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element || !isAwaited) return undefined;
    observer.observe(element);
    return () => observer.unobserve(element);
  }, [ref, isAwaited]);
}
