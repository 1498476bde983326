import { untilLogout } from '@/store/sameSession';
import { useKeyboardSafeSheet } from '@/ui/sheet';

export type Notice = readonly [title: string, message: string];

/** Says what came of something that took a while, if there is anything to say and the user is still signed in. */
export const useLateNotice = () => {
  const show = useKeyboardSafeSheet();
  return async (outcome: Promise<Notice | null>) => {
    const isWanted = untilLogout();
    const notice = await outcome;
    if (notice && isWanted()) show(...notice);
  };
};
