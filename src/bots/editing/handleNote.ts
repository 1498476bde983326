/*
 * Chooses the line under a handle field, and its colour, from the result of the handle's check.
 * The first that applies wins: a local error, a reason given by the status, "available",
 * "checking", then the hint.
 */
import { handleStatusReason, type HandleStatus } from '@/people/handles/rules';
import type { ThemeColorName } from '@/ui/theme';

import { botErrorText } from '../errorTexts';

interface HandleNoteTexts {
  free: string;
  hint: string;
  /**
   * When left out, the hint stays while the check runs.
   */
  checking?: string;
}

/** What stands under the field for a bot's handle. */
export const handleNote = (
  { status, localError }: { status: HandleStatus; localError: string | null },
  { free, hint, checking = hint }: HandleNoteTexts,
): { note: string; noteColor?: ThemeColorName } => {
  const reason = handleStatusReason(status);
  const error = localError ?? (reason && botErrorText(reason));
  if (error) return { note: error, noteColor: 'danger' };
  if (status === 'available') return { note: free, noteColor: 'online' };
  return { note: status === 'checking' ? checking : hint };
};
