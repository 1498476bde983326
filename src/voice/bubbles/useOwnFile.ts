import { useState } from 'react';

import { fileInfo, isLocalFile } from '@/platform/localFiles';

export interface Sound {
  uri: string;
  durationMs: number;
  waveform?: number[];
}

/** Once sent, an own clip is played and drawn from the file that it was sent from. */
export const useOwnFile = ({ uri, durationMs, waveform }: Sound) => {
  const [own, setOwn] = useState<Sound | null>(null);
  if (isLocalFile(uri) && own?.uri !== uri) setOwn({ durationMs, waveform, ...own, uri });
  const sound = own ?? { uri, durationMs, waveform };

  /** The system may have cleared the file away; then the server's copy is played. */
  const findSound = async () => {
    if (!own || isLocalFile(uri)) return sound;
    if ((await fileInfo(own.uri)).exists) return own;
    setOwn(null);
    return { uri, durationMs, waveform };
  };
  return { sound, findSound };
};
