/** Nobody holds a browser's window to the ear. */
export const setScreenOffByProximity = (_isOn: boolean) => {};
