/*
 * Gives a suggestion its handle, its name on screen and the text that replaces the typed query,
 * with a mention record only for a member without a handle.
 */
import type { MentionSuggestion } from './suggestions';

export const handleOf = (suggestion: MentionSuggestion) =>
  suggestion.type === 'member' ? suggestion.handle : suggestion.hit.handle;

export const displayNameOf = (suggestion: MentionSuggestion) => {
  const handle = handleOf(suggestion);
  return suggestion.name?.trim() || (handle ? `@${handle}` : 'Пользователь');
};

/** What takes the place of the "@" and the letters after it. */
export const insertionOf = (suggestion: MentionSuggestion, offset: number) => {
  const handle = handleOf(suggestion);
  if (suggestion.type === 'handle' || handle) return { text: `@${handle} `, mention: null };
  const name = displayNameOf(suggestion);
  // The trailing space stays outside: for Белла at offset 6 the text is 6 long and the mention 5.
  const mention = { userId: suggestion.userId, offset, length: name.length };
  return { text: `${name} `, mention };
};
