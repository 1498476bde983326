import { useState } from 'react';
import type { View } from 'react-native';

import type { BubbleViews } from '@/bubble/types';
import type { Rect } from '@/lib/geometry';
import type { Message } from '@/messages/types';
import { cancelPress } from '@/platform/cancelPress';
import { useKeyboardSafeSheet, type ActionSheetButton, type SheetReactions } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';

export interface MenuContent {
  buttons: readonly ActionSheetButton[];
  reactions?: SheetReactions;
}

/** A menu around the picture of its bubble. */
interface FocusMenu extends MenuContent {
  message: Message;
  bubble: Rect;
  snapNode?: View;
  /** The delete was chosen, and now it is asked about. */
  isConfirming: boolean;
}

export interface Menu {
  open: FocusMenu | null;
  /** Asked before the message is deleted. */
  question: string;
  close: () => void;
  setConfirming: (isConfirming: boolean) => void;
  /** Deletes the message. */
  runConfirmed: () => void;
}

interface MenuTools {
  /** Null for a message without a menu. `remove` asks first. */
  contentOf: (message: Message, remove: () => void, link?: string) => MenuContent | null;
  question: string;
  deleteMessages: (ids: readonly number[]) => Promise<void>;
  views: BubbleViews;
}

/** The menu of a message or a post: around its bubble, or as a sheet when the bubble can't be measured. */
export const useMenus = ({ contentOf, question, deleteMessages, views }: MenuTools) => {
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
    const content = contentOf(message, () => setConfirming(true), link);
    if (!content) return;
    // The finger is still down, and comes up over the menu.
    cancelPress();
    const { buttons, reactions } = content;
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
    { buttons, reactions }: MenuContent,
  ) => {
    show(title, undefined, [...buttons, CANCEL], undefined, reactions, deactivate);
    // After it: the sheet that was there before ends with `deactivate`.
    setActiveId(message.id);
  };
  const askToDelete = (message: Message) => {
    const remove = () => void deleteMessages([message.id]);
    showFor(message, question, {
      buttons: [{ text: 'Удалить', style: 'destructive', onPress: remove }],
    });
  };
  const openSheet = (message: Message, link?: string) => {
    const content = contentOf(message, () => askToDelete(message), link);
    if (!content) return;
    cancelPress();
    showFor(message, undefined, content);
  };

  const runConfirmed = () => {
    if (!focusMenu) return;
    close();
    void deleteMessages([focusMenu.message.id]);
  };
  const menu: Menu = { open: focusMenu, question, close, setConfirming, runConfirmed };
  return { activeId, menu, openFocusMenu, openSheet };
};
