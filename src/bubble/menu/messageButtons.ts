/*
 * Turns a message, the user's rights and the commands of a screen into an ordered list of menu
 * buttons. Each entry in the array is a condition joined to its button, so an unmet one leaves a
 * falsy value that the final filter removes. The order of the array is the order of the result. A
 * deleted message leaves early, with the reply at most.
 */
import { mediaAttachments } from '@/messages/attachments';
import { canStartEdit, canDelete, isPersisted } from '@/messages/rights';
import type { BoxMedia, ImageAttachment, Message } from '@/messages/types';
import type { ActionSheetButton } from '@/ui/sheet';

/** What decides which actions a message or a post offers. */
export interface MessageRights {
  /**
   * When null, a message with any author counts as somebody else's for reporting.
   */
  ownId: number | null;
  isPinned: boolean;
  mayPin?: boolean;
  mayDeleteOthers?: boolean;
  mayEditOthers?: boolean;
}

/** Those that a screen doesn't have aren't offered there. */
export interface MessageCommands {
  /**
   * This and copyLink are used only when a link is passed to messageButtons.
   */
  openLink: (link: string) => void;
  copyLink: (link: string) => void;
  reply?: () => void;
  /**
   * Offered only where canStartEdit agrees, so having the command isn't enough.
   */
  edit: () => void;
  /** The message in words, whatever it holds. */
  copy?: () => void;
  /** What is written in it, if anything. */
  copyWords?: () => void;
  /**
   * Gets the first image of the message, even when there are several.
   */
  copyImage: (image: ImageAttachment) => void;
  /**
   * Gets all the media of the message at once.
   */
  saveMedia?: (media: readonly BoxMedia[]) => void;
  copyPostLink?: () => void;
  forward: () => void;
  /** To the user's own chat. */
  keep?: () => void;
  select?: () => void;
  /**
   * Takes the state that is wanted, not the present one: true pins and false unpins.
   */
  pin: (pin: boolean) => void;
  report?: () => void;
  /** Asks first. */
  remove: () => void;
}

/**
 * Needs at least one item, since media[0] is read without a check; the caller tests the length
 * first. A single video gets the video label, while two or more items of any type share the common
 * one.
 */
const savingLabel = (media: readonly BoxMedia[]) => {
  if (media.length > 1) return 'Сохранить медиа';
  return media[0].type === 'video' ? 'Сохранить видео' : 'Сохранить фото';
};

/** The menu of a message, and of the link in it that was pressed. */
export const messageButtons = (
  message: Message,
  rights: MessageRights,
  commands: MessageCommands,
  link?: string,
): ActionSheetButton[] => {
  const { ownId, isPinned } = rights;
  const { reply, copy, copyWords, saveMedia, copyPostLink, keep, select, report } = commands;
  const answer = reply && ({ text: 'Ответить', icon: 'corner-up-left', onPress: reply } as const);
  if (message.deletedAt) return answer ? [answer] : [];

  const media = mediaAttachments(message);
  const image = media.find((item) => item.type === 'image');
  // A message without an author is not somebody else's, so it can't be reported. With from 2 and
  // ownId 1 this is true.
  const isOthers = !!message.from && message.from !== ownId;
  // Forwarding and pinning both wait for this.
  const isSent = isPersisted(message);

  // The empty string is in the type because link && … and message.text && … give it back when the
  // text is empty.
  const buttons: (ActionSheetButton | '' | false | null | undefined)[] = [
    link && {
      text: 'Открыть ссылку',
      icon: 'external-link',
      onPress: () => commands.openLink(link),
    },
    link && { text: 'Копировать ссылку', icon: 'link', onPress: () => commands.copyLink(link) },
    answer,
    canStartEdit(message, ownId, { anyAuthor: rights.mayEditOthers }) && {
      text: 'Редактировать',
      icon: 'edit-2',
      onPress: commands.edit,
    },
    copy && { text: 'Копировать', icon: 'copy', onPress: copy },
    copyWords && message.text && { text: 'Скопировать', icon: 'copy', onPress: copyWords },
    image && {
      text: 'Копировать изображение',
      icon: 'image',
      onPress: () => commands.copyImage(image),
    },
    saveMedia &&
      media.length > 0 && {
        text: savingLabel(media),
        icon: 'download',
        onPress: () => saveMedia(media),
      },
    copyPostLink && { text: 'Копировать ссылку на пост', icon: 'link', onPress: copyPostLink },
    isSent && { text: 'Переслать', icon: 'corner-up-right', onPress: commands.forward },
    keep && { text: 'В избранное', icon: 'bookmark', onPress: keep },
    select && { text: 'Выбрать', icon: 'check-circle', onPress: select },
    isSent &&
      rights.mayPin && {
        text: isPinned ? 'Открепить' : 'Закрепить',
        icon: isPinned ? 'x-circle' : 'map-pin',
        onPress: () => commands.pin(!isPinned),
      },
    isOthers && report && { text: 'Пожаловаться', icon: 'flag', onPress: report },
    canDelete(message, ownId, rights.mayDeleteOthers) && {
      text: 'Удалить',
      icon: 'trash-2',
      style: 'destructive',
      onPress: commands.remove,
    },
  ];
  return buttons.filter((button) => !!button);
};
