/** The browser goes on writing them to its console. */
export const onUncaughtError = (handle: (error: unknown) => void) => {
  window.addEventListener('error', ({ error, message }) => handle(error ?? message));
  window.addEventListener('unhandledrejection', ({ reason }) => handle(reason));
};
