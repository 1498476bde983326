import { captureError } from '@/lib/clientLog';
import { warnBg } from '@/lib/warnBg';
import { onUncaughtError } from '@/platform/start/uncaughtErrors';

/** An error that nobody catches is reported, and the app runs on. */
export const installErrorGuard = () =>
  onUncaughtError((error) => {
    warnBg('uncaught', error);
    captureError(error);
  });
