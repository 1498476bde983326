/** Line breaks would hide all that follows them, and the rest of a long text costs the phone time for nothing. */
export const inOneLine = (text: string) => text.trim().slice(0, 200).replace(/\s+/g, ' ');
