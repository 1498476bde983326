/** Two fingers on a trackpad, or the wheel with the control key. Phones have neither. Returns how to stop. */
export const onWheelZoom = (_listener: (factor: number) => void) => () => {};
