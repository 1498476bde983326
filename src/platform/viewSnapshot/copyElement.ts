/** A copy that looks the same wherever it stands: free of its old place and of any animation. */
export function copyElement(element: HTMLElement, width: number, height: number) {
  const copy = element.cloneNode(true) as HTMLElement;
  Object.assign(copy.style, {
    position: 'static',
    width: `${width}px`,
    height: `${height}px`,
    minWidth: '0',
    maxWidth: 'none',
    margin: '0',
    opacity: '1',
    transform: 'none',
  });
  return copy;
}
