/*
 * Returns a function that opens a sheet with the choices to send later, to send without a sound
 * where allowSilentSend permits it, and to cancel; a choice to send runs the callback that was
 * passed in for it.
 */
import { useKeyboardSafeSheet, type ActionSheetButton } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';

interface SendMenu {
  allowSilentSend: boolean;
  onSendSilently: () => void;
  onSendLater: () => void;
}

/** The ways to send that a long press on the button offers. */
export const useSendMenu = ({ allowSilentSend, onSendSilently, onSendLater }: SendMenu) => {
  const show = useKeyboardSafeSheet();
  const silently: ActionSheetButton = {
    text: 'Отправить без звука',
    icon: 'bell-off',
    onPress: onSendSilently,
  };
  return () =>
    show(undefined, undefined, [
      { text: 'Отправить позже', icon: 'clock', onPress: onSendLater },
      ...(allowSilentSend ? [silently] : []),
      CANCEL,
    ]);
};
