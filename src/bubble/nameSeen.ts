/** The name that the store knows goes before the one that came with a message. */
export const nameSeen = (known: string | null | undefined, sent: string | null | undefined) =>
  known || sent || null;
