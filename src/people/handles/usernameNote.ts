import { pluralRu } from '@/ui/format/plural';
import type { ThemeColorName } from '@/ui/theme';

import { HANDLE_MIN_LEN, type HandleStatus, handleStatusReason, usernameErrorText } from './rules';

interface UsernameEntry {
  value: string;
  status: HandleStatus;
  localError: string | null;
  /** The code with which the last attempt to save it was refused. */
  failure: string | null;
}

export type UsernameNote = readonly [text: string, color: ThemeColorName];

const missingIn = ({ length }: string) => {
  const missing = HANDLE_MIN_LEN - length;
  const symbols = pluralRu(missing, ['символ', 'символа', 'символов']);
  return missing > 0 ? ` — ещё ${missing} ${symbols}` : '';
};

/** The one thing to say about what stands in the field, if there is any. */
export const usernameNote = (
  { value, status, localError, failure }: UsernameEntry,
  { countsMissing = false } = {},
): UsernameNote | null => {
  if (failure) return [usernameErrorText(failure), 'danger'];
  if (status === 'available') return ['Свободно', 'online'];
  if (status === 'checking') return ['Проверяем…', 'textMuted'];
  const reason = handleStatusReason(status);
  if (reason) return [usernameErrorText(reason), 'danger'];
  return localError ? [localError + (countsMissing ? missingIn(value) : ''), 'danger'] : null;
};
