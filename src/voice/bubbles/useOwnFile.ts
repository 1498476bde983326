import { useState } from 'react';

import { fileInfo, isLocalFile } from '@/platform/files/localFiles';

/** Once sent, an own clip is still played from the file that it was sent from, with all that was known of it. */
export const useOwnFile = <Clip extends { uri: string }>(given: Clip) => {
  const [own, setOwn] = useState<Clip | null>(null);
  /** The server's name for it. Another one is that of a clip which has taken its place. */
  const [sentAs, setSentAs] = useState<string | null>(null);
  if (isLocalFile(given.uri)) {
    if (own?.uri !== given.uri) setOwn({ ...given, ...own, uri: given.uri });
  } else if (own && sentAs !== given.uri) {
    if (sentAs) setOwn(null);
    else setSentAs(given.uri);
  }

  /** The system may have cleared the file away; then the server's copy is played. */
  const findClip = async () => {
    if (!own || isLocalFile(given.uri)) return own ?? given;
    if ((await fileInfo(own.uri)).exists) return own;
    setOwn(null);
    return given;
  };
  return { clip: own ?? given, findClip };
};
