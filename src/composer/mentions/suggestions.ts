import type { HandleHit } from '@/people/handles/requests';

export const MENTION_SUGGESTION_CAP = 20;

export interface MemberCandidate {
  id: number;
  name?: string | null;
  avatar?: string | null;
  handle?: string | null;
}

export interface GlobalCandidate {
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
  selfId: number | null;
  globalHits: readonly GlobalCandidate[];
}

/** 2 when a word or the handle begins with the query, 1 when they contain it, else 0. */
const fit = ({ name, handle }: MemberCandidate, query: string) => {
  const texts = [handle ?? '', name ?? ''].map((text) => text.toLowerCase());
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
  const fitting = [2, 1].flatMap((rank) => others.filter((other) => other.rank === rank));
  const listed = new Set(fitting.map(({ member }) => member.id));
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
