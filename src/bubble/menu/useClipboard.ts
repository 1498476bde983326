import { copyText } from '@/lib/copyText';
import { copyImage } from '@/media/actions/mediaActions';
import type { ImageAttachment } from '@/messages/types';
import { useKeyboardSafeSheet } from '@/ui/sheet';

/** Each tells when it didn't work. */
export const useClipboard = () => {
  const show = useKeyboardSafeSheet();
  return {
    async copyText(text: string) {
      if (await copyText(text)) return;
      show('Не удалось скопировать', 'Нет доступа к буферу обмена.');
    },
    async copyImage(image: ImageAttachment) {
      if ((await copyImage(image)) === 'ok') return;
      show('Не удалось скопировать', 'Изображение недоступно. Попробуйте ещё раз.');
    },
  };
};
