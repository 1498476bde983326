import { useIsFocused } from 'expo-router';

import { MessageFocusOverlay } from '@/bubble/focusMenu/MessageFocusOverlay';
import { quotedPreviewText } from '@/messages/labels';
import { useVideoSurface } from '@/voice/videoNotes/useVideoSurface';

import type { MessageActions } from './useMessageActions';

/** The menu of the long-pressed message, over the whole conversation. */
export function MessageMenu({ actions }: { actions: MessageActions }) {
  const { open, close, setConfirming, runConfirmed } = actions.menu;
  // A floating video note would lie over the reactions.
  useVideoSurface(useIsFocused() && open !== null);
  if (!open) return null;
  return (
    <MessageFocusOverlay
      rect={open.bubble}
      buttons={open.buttons}
      reactions={open.reactions}
      confirm={open.isConfirming ? QUESTION : undefined}
      snapNode={open.snapNode}
      fallbackText={quotedPreviewText(open.message)}
      onClose={close}
      onRunConfirm={runConfirmed}
      onCancelConfirm={() => setConfirming(false)}
    />
  );
}

const QUESTION = { title: 'Удалить сообщение?' };
