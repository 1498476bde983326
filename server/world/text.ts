const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

/** Texts travel with their special characters encoded. */
export const encodeText = (text: string) =>
  text.replace(/[&<>"']/g, (character) => ENTITIES[character]);

export const mentionedHandles = (text: string) =>
  new Set(
    Array.from(text.matchAll(/@([a-z][a-z0-9_]{4,31})/gi), ([, handle]) => handle.toLowerCase()),
  );
