import { useEffect, useState } from 'react';

import { videoThumbnail } from '@/media/uploads/frames';
import { isLocalFile } from '@/platform/files/localFiles';

/** A note that is being sent has no poster yet: a frame of its file takes its place, and keeps it. */
export const useLocalPoster = (uri: string, posterUrl?: string) => {
  const [local, setLocal] = useState<{ uri: string; poster?: string } | null>(null);
  const isWanted = !posterUrl && isLocalFile(uri);
  useEffect(() => {
    if (!isWanted) return;
    let isOver = false;
    void videoThumbnail(uri).then((poster) => {
      if (!isOver) setLocal({ uri, poster });
    });
    return () => {
      isOver = true;
    };
  }, [uri, isWanted]);
  return (local?.uri === uri ? local.poster : undefined) ?? posterUrl;
};
