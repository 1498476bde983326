/*
 * Finds the mention being typed, builds the suggestions for it and says what a chosen one puts
 * into the text. Members and search hits come in as arguments and leave as one capped list.
 * Members are ranked by how well they fit, while hits are taken in the order they come, without
 * another check against the query.
 */
import { mentionQueryAt, type MentionQuery } from '@/messages/text/mentions';
import type { HandleHit } from '@/people/handles/requests';

import type { Composed } from '../text/editor';

/** Who is being mentioned at the caret, while nothing is selected. */
export const queryIn = ({ text, selection }: Composed): MentionQuery | null =>
  selection.start === selection.end
    ? mentionQueryAt(text, Math.min(selection.start, text.length))
    : null;

/**
 * Counted over both sorts together, so twenty fitting members leave no room for hits.
 */
const MENTION_SUGGESTION_CAP = 20;

interface MemberCandidate {
  id: number;
  name?: string | null;
  avatar?: string | null;
  handle?: string | null;
}

interface GlobalCandidate {
  hit: HandleHit;
  name: string | null;
  avatar: string | null;
}

export type MentionSuggestion =
  | ({ type: 'member'; userId: number } & Omit<MemberCandidate, 'id'>)
  | ({ type: 'handle' } & GlobalCandidate);

interface Candidates {
  /** What was typed after the "@". */
  query: string;
  members: readonly MemberCandidate[];
  /**
   * Null leaves nobody out.
   */
  selfId: number | null;
  globalHits: readonly GlobalCandidate[];
}

/** 2 when a word or the handle begins with the query, 1 when they contain it, else 0. */
const fit = ({ name, handle }: MemberCandidate, query: string) => {
  // The query must already be in lower case, since only the name and handle are lowered here.
  const texts = [handle ?? '', name ?? ''].map((text) => text.toLowerCase());
  // The handle counts as one word, the name is split at spaces: Роман Абелев has no word that
  // begins with "бел", but contains it and gets 1.
  const words = [texts[0], ...texts[1].split(/\s+/)].filter(Boolean);
  if (!query || words.some((word) => word.startsWith(query))) return 2;
  return texts.some((text) => text.includes(query)) ? 1 : 0;
};

/** The group's members first, then whoever else has such a handle. */
export const buildMentionSuggestions = ({
  query,
  members,
  selfId,
  globalHits,
}: Candidates): MentionSuggestion[] => {
  const wanted = query.toLowerCase();
  const others = members
    .filter(({ id }) => id !== selfId)
    .map((member) => ({ member, rank: fit(member, wanted) }));
  // Within a rank the members keep the order they came in, and those with 0 drop out.
  const fitting = [2, 1].flatMap((rank) => others.filter((other) => other.rank === rank));
  const listed = new Set(fitting.map(({ member }) => member.id));
  // Ids are compared for users only, as a channel may bear the same number. Set.add returns the
  // set, so the last line both notes an id and lets its first hit through.
  const isNew = ({ hit }: GlobalCandidate) => {
    if (hit.kind !== 'user') return true;
    return !listed.has(hit.id) && !!listed.add(hit.id);
  };
  return [
    ...fitting.map(({ member: { id, name, avatar, handle } }) => ({
      type: 'member' as const,
      userId: id,
      name,
      avatar,
      handle,
    })),
    ...globalHits.filter(isNew).map((global) => ({ type: 'handle' as const, ...global })),
  ].slice(0, MENTION_SUGGESTION_CAP);
};

export const handleOf = (suggestion: MentionSuggestion) =>
  suggestion.type === 'member' ? suggestion.handle : suggestion.hit.handle;

export const displayNameOf = (suggestion: MentionSuggestion) => {
  const handle = handleOf(suggestion);
  return suggestion.name?.trim() || (handle ? `@${handle}` : 'Пользователь');
};

/** What takes the place of the "@" and the letters after it. */
export const insertionOf = (suggestion: MentionSuggestion, offset: number) => {
  const handle = handleOf(suggestion);
  // A handle goes in as plain text; a member without one needs the mention record, since a name
  // alone would not tell who is meant.
  if (suggestion.type === 'handle' || handle) return { text: `@${handle} `, mention: null };
  const name = displayNameOf(suggestion);
  const mention = { userId: suggestion.userId, offset, length: name.length };
  return { text: `${name} `, mention };
};
