export interface HandleLink {
  handle: string;
  /** For a bot: what it is to be started with. */
  start?: string;
  /** For a channel: the post to open at. */
  post?: string;
}

/** The path that opens the link again after sign-in. */
export const handleLinkPath = ({ handle, start, post }: HandleLink) => {
  if (!handle) return null;
  const query = Object.entries({ start, post })
    .filter(([, value]) => value)
    .map(([name, value]) => `${name}=${encodeURIComponent(value!)}`)
    .join('&');
  return `/u/${encodeURIComponent(handle)}${query && `?${query}`}`;
};
