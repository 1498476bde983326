/** Web addresses in plain text. */
interface TextSegment {
  type: 'text' | 'link' | 'mention';
  /** Of a mention with its "@". */
  value: string;
}

/** A host, then a tail that doesn't end with the sentence's full stop or comma. */
const LINK =
  /(?:https?:\/\/|www\.)[-\w@:%.+~#=]{1,256}\.[a-z]{2,6}(?!\w)(?:[-\w@:%+.~#?&/=,]*[-\w@:%+~#?&/=])?/gi;

/** Cuts a text at all matches; there are no empty segments. */
export const splitAt = (pattern: RegExp, type: TextSegment['type'], text: string) => {
  const segments: TextSegment[] = [];
  let end = 0;
  for (const { index, 0: value } of text.matchAll(pattern)) {
    if (index > end) segments.push({ type: 'text', value: text.slice(end, index) });
    segments.push({ type, value });
    end = index + value.length;
  }
  if (end < text.length) segments.push({ type: 'text', value: text.slice(end) });
  return segments;
};

export const splitLinks = (text: string) => splitAt(LINK, 'link', text);

export const firstLink = (text: string): string | null => text.match(LINK)?.[0] ?? null;

export const toExternalUrl = (link: string) =>
  /^https?:\/\//i.test(link) ? link : `https://${link}`;

/** A scheme, but not a host with its port. */
const SCHEME = /^[a-z][a-z\d+.-]*:(?!\d{1,5}(?:[/?#]|$))/i;

/** Null for what no message should open: scripts, files, other apps. */
export const openableAddress = (link: string) => {
  const address = link.trim();
  if (!address) return null;
  if (/^(?:https?:\/\/|mailto:|tel:)/i.test(address)) return address;
  return SCHEME.test(address) ? null : toExternalUrl(address);
};
