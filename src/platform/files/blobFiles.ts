/**
 * The user's files in a browser: blobs behind addresses. Only files for the browser import this. Sending
 * the blob itself, in place of one read from its address, spares a copy of a large video.
 */
const blobs = new Map<string, Blob>();
/** Nobody needs them any more, but a picture or video that was told the address a moment ago is about to look it up. */
const leaving = new Set<string>();

/** The browser holds it until somebody lets go of it, at the latest a logout. */
export const keepBlob = (blob: Blob) => {
  const uri = URL.createObjectURL(blob);
  blobs.set(uri, blob);
  return uri;
};

/** Also fetches what lies elsewhere. */
export const blobAt = async (uri: string) => {
  const kept = blobs.get(uri);
  if (kept) return kept;
  if (leaving.has(uri)) throw new Error('file: gone');
  const response = await fetch(uri);
  if (!response.ok) throw new Error(`file: HTTP ${response.status}`);
  return response.blob();
};

export const letGoOf = (uri: string) => {
  blobs.delete(uri);
  leaving.add(uri);
  setTimeout(() => {
    URL.revokeObjectURL(uri);
    leaving.delete(uri);
  });
};

let clearings = 0;

export const letGoOfAll = () => {
  clearings += 1;
  [...blobs.keys()].forEach(letGoOf);
};

/** Tells from now on whether everything has been let go of since. */
export const untilLetGoOfAll = () => {
  const marked = clearings;
  return () => clearings === marked;
};
