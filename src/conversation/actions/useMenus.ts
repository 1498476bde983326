import { useState } from 'react';
import type { View } from 'react-native';

import type { BubbleViews } from '@/bubble/types';
import type { Rect } from '@/lib/geometry';
import { isPersisted } from '@/messages/rules';
import type { Message } from '@/messages/types';
import { cancelPress } from '@/platform/cancelPress';
import { useKeyboardSafeSheet, type ActionSheetButton, type SheetReactions } from '@/ui/sheet';

import type { useMenuContent } from './useMenuContent';

/** A menu around the picture of its bubble. */
export interface FocusMenu {
  message: Message;
  bubble: Rect;
  snapNode?: View;
  buttons: readonly ActionSheetButton[];
  reactions?: SheetReactions;
  /** The delete was chosen, and now it is asked about. */
  isConfirming: boolean;
}

interface MenuTools {
  contentOf: ReturnType<typeof useMenuContent>;
  deleteMessages: (ids: readonly number[]) => Promise<void>;
  views: BubbleViews;
}

const CANCEL: ActionSheetButton = { text: 'Отмена', style: 'cancel' };

const hasMenu = (message: Message) => !message.system && isPersisted(message);

/** The menu of a message: around its bubble, or as a sheet when the bubble can't be measured. */
export const useMenus = ({ contentOf, deleteMessages, views }: MenuTools) => {
  const show = useKeyboardSafeSheet();
  const [activeId, setActiveId] = useState<number | null>(null);
  const [focusMenu, setFocusMenu] = useState<FocusMenu | null>(null);

  const deactivate = () => setActiveId(null);
  const close = () => {
    setFocusMenu(null);
    deactivate();
  };
  const setConfirming = (isConfirming: boolean) =>
    setFocusMenu((menu) => menu && { ...menu, isConfirming });
  const afterClosing =
    <Args extends unknown[]>(act?: (...args: Args) => void) =>
    (...args: Args) => {
      close();
      act?.(...args);
    };

  const openFocusMenu = (message: Message, bubble: Rect, link?: string) => {
    if (!hasMenu(message)) return;
    // The finger is still down, and comes up over the menu.
    cancelPress();
    const { buttons, reactions } = contentOf(message, () => setConfirming(true), link);
    setFocusMenu({
      message,
      bubble,
      snapNode: views.bubbleSnapNodes.get(message.id),
      buttons: buttons.map((button) =>
        button.style === 'destructive'
          ? button
          : { ...button, onPress: afterClosing(button.onPress) },
      ),
      reactions: reactions && { ...reactions, onReact: afterClosing(reactions.onReact) },
      isConfirming: false,
    });
    setActiveId(message.id);
  };

  const showFor = (
    message: Message,
    title: string | undefined,
    buttons: readonly ActionSheetButton[],
    reactions?: SheetReactions,
  ) => {
    show(title, undefined, [...buttons, CANCEL], undefined, reactions, deactivate);
    // After it: the sheet that was there before ends with `deactivate`.
    setActiveId(message.id);
  };
  const askToDelete = (message: Message) => {
    const remove = () => void deleteMessages([message.id]);
    showFor(message, 'Удалить сообщение?', [
      { text: 'Удалить', style: 'destructive', onPress: remove },
    ]);
  };
  const openSheet = (message: Message, link?: string) => {
    if (!hasMenu(message)) return;
    cancelPress();
    const { buttons, reactions } = contentOf(message, () => askToDelete(message), link);
    showFor(message, undefined, buttons, reactions);
  };

  const runConfirmed = () => {
    if (!focusMenu) return;
    close();
    void deleteMessages([focusMenu.message.id]);
  };
  return { activeId, focusMenu, openFocusMenu, openSheet, close, setConfirming, runConfirmed };
};
