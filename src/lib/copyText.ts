/*
 * Wraps the clipboard write so that callers get a result instead of a rejection.
 */
import { warnBg } from '@/lib/warnBg';
import { writeClipboard } from '@/platform/clipboard';

/** False when the clipboard refuses. */
export const copyText = async (text: string) => {
  try {
    // Without the await, a rejected write would pass by the catch.
    return await writeClipboard(text);
  } catch (error) {
    warnBg('copyText', error);
    return false;
  }
};
