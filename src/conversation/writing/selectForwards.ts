/*
 * Turns the pending forward into message objects: its ids are looked up in the chat they come
 * from, keeping their order, and ids without an entity drop out.
 */
import { createAppSelector } from '@/store/createAppSelector';
import type { RootState } from '@/store/types';

const sourceOf = ({ messages: { byChat, pendingForward } }: RootState) =>
  pendingForward ? byChat.get(pendingForward.fromKey) : undefined;

/** The messages chosen for forwarding that are still there. */
export const selectForwards = createAppSelector(
  [({ messages }) => messages.pendingForward, sourceOf],
  (pending, source) =>
    (pending?.ids ?? [])
      .map((id) => source?.entities.get(id))
      .filter((message) => message !== undefined),
);
