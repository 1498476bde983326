import type { ActionSheetButton } from './types';

export const CANCEL: ActionSheetButton = { text: 'Отмена', style: 'cancel' };

/** Under a question about something that can't be taken back. */
export const confirmButtons = (action: string, onPress: () => void): ActionSheetButton[] => [
  { text: action, style: 'destructive', onPress },
  CANCEL,
];
