import { copyText } from '@/lib/copyText';
import { useActionSheet } from '@/ui/sheet';

/** Copies a text and says so; the notice stays until it is dismissed. */
export const useCopyToast = () => {
  const showSheet = useActionSheet();
  return async (text: string, title: string) => {
    if (await copyText(text)) showSheet(title);
    else showSheet('Не удалось скопировать', 'Нет доступа к буферу обмена.');
  };
};
