/*
 * Pushes the screens that a message's actions lead to, handing over only ids and keys as route
 * params. Several message ids travel as one string: [1, 2] becomes "1,2".
 */
import { router } from 'expo-router';

import { forwardRoute } from '@/messages/forwarding/params';
import type { ReactionKey } from '@/messages/reactions/available';
import type { ChatKey } from '@/store/chatKey';

/** Where the user chooses who gets the messages. */
export const openForwarding = (from: ChatKey, messageIds: readonly number[]) =>
  router.push(forwardRoute({ ids: messageIds.join(), from }));

/**
 * The id is turned into text because route params travel in the URL.
 */
export const openReport = (chatKey: ChatKey, messageId: number) =>
  router.push({
    pathname: '/(app)/report',
    params: { kind: 'message', chatKey, messageId: String(messageId) },
  });

/** Who gave a message this reaction. */
export const openReactors = (messageId: number, reaction: ReactionKey) =>
  router.push({
    pathname: '/(app)/reactors',
    params: { messageId: String(messageId), reaction },
  });
