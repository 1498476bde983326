/** A drag ends the press that it began with. The phone sees to that by itself. */
export function cancelPress() {
  'worklet';
}

/** The responder that takes a touch keeps it from everybody else. */
export const ignoreTouch = () => {};
