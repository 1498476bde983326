type Handle = (error: unknown) => void;

interface ErrorUtils {
  setGlobalHandler(handler: Handle): void;
}

/** Takes over every error that nobody catches; without a handler such an error ends the app. */
export const onUncaughtError = (handle: Handle) => {
  const { ErrorUtils } = globalThis as { ErrorUtils?: ErrorUtils };
  ErrorUtils?.setGlobalHandler(handle);
};
