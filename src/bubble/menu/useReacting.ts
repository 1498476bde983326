import {
  canAddReaction,
  canReactTo,
  REACTIONS,
  type ReactionKey,
} from '@/messages/reactions/available';
import { ownReactions } from '@/messages/reactions/given';
import { setMessageReaction } from '@/messages/reactions/requests';
import type { Message } from '@/messages/types';
import { useAppStore } from '@/store/hooks';
import type { SheetReactions } from '@/ui/sheet';

/** The user's own reactions to a message or a post. */
export const useReacting = () => {
  const { dispatch, getState } = useAppStore();
  /** Takes back what is there already. */
  const react = (messageId: number, reaction: ReactionKey) =>
    void dispatch(setMessageReaction(messageId, reaction, 'toggle'));

  /** The bar over the menu; nothing for a message that takes none. */
  const reactionsTo = (message: Message): SheetReactions | undefined => {
    if (!canReactTo(message, getState().auth.userId)) return undefined;
    const active = ownReactions(message);
    return {
      items: REACTIONS,
      active,
      limitReached: !canAddReaction(active),
      onReact: (key) => react(message.id, key as ReactionKey),
    };
  };
  return { react, reactionsTo };
};
