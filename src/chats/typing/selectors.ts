/*
 * Derives from the typing marks what a chat shows about who is typing, and the moment when the
 * earliest mark runs out. Both results are memoized on the store's state.
 */
import { firstName, groupTypingLabel, TYPING_LABEL } from '@/chats/chatLabels';
import type { ChatKey } from '@/store/chatKey';
import { createAppSelector } from '@/store/createAppSelector';

/** Expired marks stay in the label until the sweep removes them. */
export const selectTypingLabel = (key: ChatKey, isGroup: boolean) =>
  createAppSelector(
    [({ typing }) => typing.byChat[key], ({ users }) => users.entities],
    (marks, users) => {
      // Time is no input here: it is read only on a recalculation, which a change of this chat's
      // marks or of the users brings.
      const now = Date.now();
      const typists = Object.entries(marks ?? {})
        .filter(([, expiry]) => expiry > now)
        .map(([userId]) => Number(userId))
        .sort((a, b) => a - b);
      if (!typists.length) return null;
      if (!isGroup) return TYPING_LABEL;
      return groupTypingLabel(typists.map((userId) => firstName(users.get(userId)?.name)));
    },
  );

/** When the next mark expires, null without any. */
export const selectNextTypingExpiry = createAppSelector(
  [({ typing }) => typing.byChat],
  (byChat) => {
    const expiries = Object.values(byChat).flatMap((marks) => Object.values(marks ?? {}));
    // Without the check, an empty list would give Infinity.
    return expiries.length ? Math.min(...expiries) : null;
  },
);
