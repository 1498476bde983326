import type { ThemeColorName } from '@/ui/theme';

import { handleStatusReason, type HandleStatus } from './rules';

interface HandleNoteTexts {
  free: string;
  hint: string;
  checking?: string;
}

/** What stands under the field for a bot's or channel's handle; `errorText` explains the code of a refusal. */
export const handleNote = (
  { status, localError }: { status: HandleStatus; localError: string | null },
  { free, hint, checking = hint }: HandleNoteTexts,
  errorText: (code: string) => string,
): { note: string; noteColor?: ThemeColorName } => {
  const reason = handleStatusReason(status);
  const error = localError ?? (reason && errorText(reason));
  if (error) return { note: error, noteColor: 'danger' };
  if (status === 'available') return { note: free, noteColor: 'online' };
  return { note: status === 'checking' ? checking : hint };
};
