/** How long the system slides a screen in; a keyboard that opens meanwhile makes both stutter. */
const TRANSITION_MS = 350;

export const afterTransition = (run: () => void) => {
  const timer = setTimeout(run, TRANSITION_MS);
  return () => clearTimeout(timer);
};
