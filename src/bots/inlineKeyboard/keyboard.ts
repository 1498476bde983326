import { asFilledText, asListOf, asRecord } from '@/lib/readers';
import type { InlineKeyboard } from '@/messages/types';

const MAX_KEYBOARD_ROWS = 8;
const MAX_ROW_BUTTONS = 8;

const asRows = asListOf(asListOf(asRecord({ text: asFilledText, callbackData: asFilledText })));

/** The rows to draw. Bots make keyboards by hand, so that some have buttons without a meaning. */
export const normalizeInlineKeyboard = (keyboard: unknown): InlineKeyboard =>
  (asRows(keyboard) ?? [])
    .filter((row) => row.length > 0)
    .slice(0, MAX_KEYBOARD_ROWS)
    .map((row) => row.slice(0, MAX_ROW_BUTTONS));

export const hasInlineKeyboard = (keyboard: unknown) =>
  normalizeInlineKeyboard(keyboard).length > 0;
