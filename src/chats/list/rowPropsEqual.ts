import { isEqual } from '@/lib/isEqual';

import type { ChatRowProps } from './ChatRow';

/** Whether a row may stay as it is drawn: the same handlers, and a chat that looks the same. */
export const rowPropsEqual = (previous: ChatRowProps, next: ChatRowProps) =>
  isEqual(previous, next);
