/** @handles in plain text, and the one being typed. */
import { splitAt } from './links';

/** Not within a word, as in an e-mail address. */
const MENTION = /(?<![\w@])@[a-z]\w{4,31}(?!\w)/gi;

export const splitMentions = (text: string) => splitAt(MENTION, 'mention', text);

/** What the server knows the mentioned one by. */
export const mentionHandle = (mention: string) => mention.slice(1).toLowerCase();

export interface MentionQuery {
  /** Of the "@". */
  start: number;
  end: number;
  /** From the "@" to the caret. */
  query: string;
}

/** At most 32 characters, and who looks for more only wastes time. */
const QUERY = /(?<![\w@])@([^\s@]{0,32})$/;

export const mentionQueryAt = (text: string, caret: number): MentionQuery | null => {
  if (caret < 1 || caret > text.length) return null;
  const [, query] = QUERY.exec(text.slice(Math.max(0, caret - 34), caret)) ?? [];
  if (query === undefined) return null;
  const rest = text.slice(caret).search(/[\s@]/);
  return {
    start: caret - query.length - 1,
    end: rest < 0 ? text.length : caret + rest,
    query,
  };
};
