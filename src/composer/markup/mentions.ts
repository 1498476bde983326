/** Keeps mentions on their names while the text around them changes. */
import type { Mention } from '@/messages/types';
import { sameEnds } from '@/platform/sameEnds';

/** A mention whose name was touched is dropped. */
export const adjustMentions = (
  mentions: readonly Mention[],
  previous: string,
  next: string,
): Mention[] => {
  if (!mentions.length || previous === next) return mentions.map((mention) => ({ ...mention }));
  const { start, end } = sameEnds(previous, next);
  const changeEnd = previous.length - end;
  const delta = next.length - previous.length;

  let staysUpTo = start;
  let movesFrom = changeEnd;
  if (changeEnd === start && delta > 0) {
    // A letter typed beside an equal one may stand before or after it.
    while (movesFrom > 0 && next[movesFrom - 1] === next[movesFrom + delta - 1]) movesFrom -= 1;
    while (staysUpTo + delta < next.length && next[staysUpTo] === next[staysUpTo + delta])
      staysUpTo += 1;
  }
  return mentions.flatMap((mention) => {
    const { offset, length } = mention;
    if (offset >= movesFrom) return [{ ...mention, offset: offset + delta }];
    return offset + length <= staysUpTo ? [{ ...mention }] : [];
  });
};

/** The text as it is sent, without the white space around it. */
export const trimAdjust = (mentions: readonly Mention[], text: string) => {
  const trimmed = text.trim();
  const lead = text.length - text.trimStart().length;
  return {
    text: trimmed,
    mentions: mentions
      .map((mention) => ({ ...mention, offset: mention.offset - lead }))
      .filter(({ offset, length }) => offset >= 0 && offset + length <= trimmed.length),
  };
};

/** Takes mentions over to the text without its markers; `map` came with that text. */
export const remapMentions = (
  mentions: readonly Mention[] | undefined,
  map: readonly number[],
): Mention[] | undefined => {
  const moved = (mentions ?? []).flatMap(({ userId, offset, length }) => {
    const start = map[offset];
    const end = map[offset + length];
    return end > start ? [{ userId, offset: start, length: end - start }] : [];
  });
  return moved.length ? moved : undefined;
};
