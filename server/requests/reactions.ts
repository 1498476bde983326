import { between, exactly, id, listOf, nullable, oneOf, optional, record } from '../check';
import { refusal, sessionRequest, type Session } from './request';
import { tellReactions } from '../live/talk';
import {
  reactionSummary,
  REACTIONS,
  setReaction,
  toggleReaction,
  type Reaction,
} from '../world/reactions';
import type { StoredMessage } from '../world/records';
import { mayRead } from '../world/rights';
import { userRecord } from '../world/views';
import type { World } from '../world/world';

const REACTORS_PAGE = 50;

const reaction = oneOf<Reaction>(...REACTIONS);

const page = {
  offset: between(0, Infinity),
  limit: exactly(REACTORS_PAGE),
  reaction: optional(reaction),
};

/** The comment thread of a post or a story; reactions on it are those on the post. */
const thread = { chatId: id, chatType: exactly('external-resource') };

const readable = (messageId: number, { backend, person }: Session) => {
  const message = backend.world.messages.get(messageId);
  return message && mayRead(backend.world, person.id, message) ? message : undefined;
};

/** Who reacted, the latest first. */
const reactors = (
  { people }: World,
  message: StoredMessage | undefined,
  { reaction, offset, limit }: { reaction?: Reaction; offset: number; limit: number },
) => {
  if (!message) return refusal('NOT_FOUND');
  const given = message.reactionsGiven.filter((each) => !reaction || each.reaction === reaction);
  const items = given
    .reverse()
    .slice(offset, offset + limit)
    .map((each) => {
      const person = people.get(each.userId);
      const { name, avatar } = person ? userRecord(person) : { name: null, avatar: null };
      return { ...each, name, avatar };
    });
  return { status: true, items, offset, limit, hasMore: given.length > offset + limit };
};

export const reactionRequests = {
  setMessageReaction: sessionRequest(
    { messageId: id, reactionName: reaction, mode: optional(exactly('toggle')) },
    ({ messageId, reactionName, mode }, session) => {
      const message = readable(messageId, session);
      if (!message) return refusal('NOT_FOUND');
      const { backend, person } = session;
      (mode ? toggleReaction : setReaction)(message, person.id, reactionName);
      tellReactions(backend, message);
      return reactionSummary(message, person.id);
    },
  ),

  getMessageReactors: sessionRequest(
    { messageId: id, ...page },
    ({ messageId, ...range }, session) =>
      reactors(session.backend.world, readable(messageId, session), range),
  ),

  getChatReactors: sessionRequest({ ...thread, ...page }, ({ chatId, ...range }, session) =>
    reactors(session.backend.world, readable(chatId, session), range),
  ),

  setChatReaction: sessionRequest(
    { ...thread, reactionName: nullable(reaction) },
    ({ chatId, reactionName }, session) => {
      const post = readable(chatId, session);
      if (!post) return refusal('NOT_FOUND');
      setReaction(post, session.person.id, reactionName);
      tellReactions(session.backend, post);
      return reactionSummary(post, session.person.id);
    },
  ),

  getChatReactions: sessionRequest(thread, ({ chatId }, session) => {
    const post = readable(chatId, session);
    return post ? reactionSummary(post, session.person.id) : refusal('NOT_FOUND');
  }),

  /** One answer for each, in the same order. */
  getChatReactionsMulti: sessionRequest({ list: listOf(record(thread), 1) }, ({ list }, session) =>
    list.map(({ chatId }) => {
      const post = readable(chatId, session);
      return post ? reactionSummary(post, session.person.id) : {};
    }),
  ),
};
