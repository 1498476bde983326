import { File, FileMode, Paths } from 'expo-file-system';

import { randomUuid } from '../randomUuid';

export type TrimKind = 'audio' | 'videoNote';

export interface Trimmed {
  uri: string;
  durationMs?: number;
  size?: number;
}

/** The library is large, and needed only here. */
const loadLibrary = () => import('./cutMp4');

/** So that trimming needn't wait for it, or for the line. */
export const prepareTrimming = () => void loadLibrary().catch(() => {});

/** Writes the part between two times into a new file. The old one stays as it is, also when this fails. */
export const trimMedia = async (
  uri: string,
  startMs: number,
  endMs: number,
  kind: TrimKind,
): Promise<Trimmed> => {
  const { cutMp4, CustomSource } = await loadLibrary();
  const file = new File(uri).open(FileMode.ReadOnly);
  try {
    const source = new CustomSource({
      getSize: () => file.size ?? 0,
      read(start, end) {
        file.offset = start;
        return file.readBytes(end - start);
      },
      prefetchProfile: 'fileSystem',
    });
    const bytes = await cutMp4(source, startMs, endMs);
    const name = `trim-${randomUuid()}.${kind === 'audio' ? 'm4a' : 'mp4'}`;
    const result = new File(Paths.cache, name);
    result.create();
    result.write(bytes);
    return { uri: result.uri, durationMs: endMs - startMs, size: bytes.length };
  } finally {
    file.close();
  }
};
