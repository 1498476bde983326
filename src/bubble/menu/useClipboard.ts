/*
 * Wraps two copy actions so that a failure ends in a notice and success passes silently. The copy
 * starts at once, and tell gets a promise of a notice or null; callers have nothing to await.
 */
import { copyText } from '@/lib/copyText';
import { copyImage } from '@/media/actions/mediaActions';
import type { ImageAttachment } from '@/messages/types';

import { useLateNotice, type Notice } from './useLateNotice';

const title = 'Не удалось скопировать';
const noAccess: Notice = [title, 'Нет доступа к буферу обмена.'];
const noImage: Notice = [title, 'Изображение недоступно. Попробуйте ещё раз.'];

/** Each tells when it didn't work. */
export const useClipboard = () => {
  const tell = useLateNotice();
  return {
    copyText: (text: string) =>
      void tell(copyText(text).then((isCopied) => (isCopied ? null : noAccess))),
    copyImage: (image: ImageAttachment) =>
      void tell(copyImage(image).then((result) => (result === 'ok' ? null : noImage))),
  };
};
