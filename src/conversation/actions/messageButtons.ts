import { mediaAttachments } from '@/messages/attachments';
import { canStartEdit, canDelete } from '@/messages/rules';
import type { ImageAttachment, Message } from '@/messages/types';
import type { ActionSheetButton } from '@/ui/sheet';

/** What decides which actions a message offers. */
export interface MessageRights {
  ownId: number | null;
  isSavedChat: boolean;
  isSupportChat: boolean;
  isPinned: boolean;
  mayPin?: boolean;
  mayDeleteOthers?: boolean;
}

export interface MessageCommands {
  openLink: (link: string) => void;
  copyLink: (link: string) => void;
  reply: () => void;
  edit: () => void;
  copy: () => void;
  copyImage: (image: ImageAttachment) => void;
  forward: () => void;
  save: () => void;
  select: () => void;
  pin: (pin: boolean) => void;
  report: () => void;
  /** Asks first. */
  remove: () => void;
}

/** The menu of a message, and of the link in it that was pressed. */
export const messageButtons = (
  message: Message,
  rights: MessageRights,
  commands: MessageCommands,
  link?: string,
): ActionSheetButton[] => {
  const { ownId, isPinned } = rights;
  const isThere = !message.deletedAt;
  const image = mediaAttachments(message).find((item) => item.type === 'image');
  const isOthers = !!message.from && message.from !== ownId;

  const buttons: (ActionSheetButton | false | null | undefined)[] = [
    !!link && {
      text: 'Открыть ссылку',
      icon: 'external-link',
      onPress: () => commands.openLink(link),
    },
    !!link && { text: 'Копировать ссылку', icon: 'link', onPress: () => commands.copyLink(link) },
    { text: 'Ответить', icon: 'corner-up-left', onPress: commands.reply },
    canStartEdit(message, ownId) && {
      text: 'Редактировать',
      icon: 'edit-2',
      onPress: commands.edit,
    },
    isThere && { text: 'Копировать', icon: 'copy', onPress: commands.copy },
    isThere &&
      image && {
        text: 'Копировать изображение',
        icon: 'image',
        onPress: () => commands.copyImage(image),
      },
    isThere && { text: 'Переслать', icon: 'corner-up-right', onPress: commands.forward },
    isThere &&
      !rights.isSavedChat &&
      ownId !== null && { text: 'В избранное', icon: 'bookmark', onPress: commands.save },
    isThere && { text: 'Выбрать', icon: 'check-circle', onPress: commands.select },
    isThere &&
      rights.mayPin && {
        text: isPinned ? 'Открепить' : 'Закрепить',
        icon: isPinned ? 'x-circle' : 'map-pin',
        onPress: () => commands.pin(!isPinned),
      },
    isThere &&
      isOthers &&
      !rights.isSupportChat && { text: 'Пожаловаться', icon: 'flag', onPress: commands.report },
    canDelete(message, ownId, rights.mayDeleteOthers) && {
      text: 'Удалить',
      icon: 'trash-2',
      style: 'destructive',
      onPress: commands.remove,
    },
  ];
  return buttons.filter((button) => !!button);
};
