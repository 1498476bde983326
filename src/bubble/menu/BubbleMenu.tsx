import { useIsFocused } from 'expo-router';

import { MessageFocusOverlay } from '@/bubble/focusMenu/MessageFocusOverlay';
import type { Message } from '@/messages/types';
import { useVideoSurface } from '@/voice/videoNotes/useVideoSurface';

import type { Menu } from './useMenus';

interface BubbleMenuProps {
  menu: Menu;
  /** Stands in for the bubble's picture. */
  textOf: (message: Message) => string;
}

/** The menu of the long-pressed message or post, over the whole screen around it. */
export function BubbleMenu({ menu, textOf }: BubbleMenuProps) {
  const { open, question, close, setConfirming, runConfirmed } = menu;
  // A floating video note would lie over the reactions.
  useVideoSurface(useIsFocused() && open !== null);
  if (!open) return null;
  return (
    <MessageFocusOverlay
      rect={open.bubble}
      buttons={open.buttons}
      reactions={open.reactions}
      confirm={open.isConfirming ? { title: question } : undefined}
      snapNode={open.snapNode}
      fallbackText={textOf(open.message)}
      onClose={close}
      onRunConfirm={runConfirmed}
      onCancelConfirm={() => setConfirming(false)}
    />
  );
}
