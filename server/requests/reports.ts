import { REPORT_CATEGORIES, REPORT_COMMENT_MAX } from '@/people/reports/categories';

import { id, Malformed, oneOf, optional, textUpTo } from '../check';
import { refusal, sessionRequest } from './request';
import { hideMessage } from '../live/deletion';
import { mayRead } from '../world/rights';
import { isStory } from '../world/stories';

const grounds = {
  reason: oneOf(...REPORT_CATEGORIES.map(({ reason }) => reason)),
  comment: optional(textUpTo(REPORT_COMMENT_MAX)),
};

/** What nobody should have to see twice; the rest stays until a moderator has looked at it. */
const HIDDEN_AT_ONCE = ['violence', 'pornography', 'child_abuse'];

const judge = (isKnown: boolean, { reason, comment }: { reason: string; comment?: string }) => {
  if (comment && reason !== 'other') throw new Malformed('comment goes only with "other"');
  return isKnown ? { status: true } : refusal('NOT_FOUND');
};

export const reportRequests = {
  messageReport: sessionRequest(
    { messageId: id, ...grounds },
    ({ messageId, ...report }, { backend, connection, person }) => {
      const message = backend.world.messages.get(messageId);
      const isReadable = !!message && mayRead(backend.world, person.id, message);
      const verdict = judge(isReadable, report);
      if (!isReadable || !HIDDEN_AT_ONCE.includes(report.reason)) return verdict;
      hideMessage(backend, message, person.id, connection);
      return { ...verdict, hidden: true };
    },
  ),

  reportUser: sessionRequest({ userId: id, ...grounds }, ({ userId, ...report }, { backend }) =>
    judge(backend.world.people.has(userId), report),
  ),

  reportChat: sessionRequest(
    { chatId: id, chatType: oneOf('group', 'channel'), ...grounds },
    ({ chatId, chatType, ...report }, { backend: { world }, person }) => {
      const chat = world.findChat(person.id, { chatId, chatType });
      return judge(!!chat && mayRead(world, person.id, { chat }), report);
    },
  ),

  reportPost: sessionRequest(
    { postId: id, ...grounds },
    ({ postId, ...report }, { backend: { world } }) => {
      const post = world.messages.get(postId);
      return judge(!!post && isStory(world, post), report);
    },
  ),
};
