import { open } from 'node:fs/promises';

const MATROSKA = 0x1a45dfa3;
/** Some cameras write two for each second. */
const MOST_BOXES = 20_000;

interface VideoFacts {
  /** Not every kind of file says it. */
  durationMs?: number;
}

/** Nothing for what is no video, or was cut off. Most are MPEG-4: boxes that begin with length and name. */
export const videoFacts = async (path: string): Promise<VideoFacts | undefined> => {
  const file = await open(path);
  try {
    const { size } = await file.stat();
    let index: VideoFacts | undefined;
    let at = 0;
    for (let boxes = 0; at < size && boxes < MOST_BOXES; boxes++) {
      const head = Buffer.alloc(48);
      await file.read(head, 0, head.length, at);
      const start = head.readUInt32BE(0);
      if (at === 0 && start === MATROSKA) return {};
      const long = Number(head.readBigUInt64BE(8));
      // The last one may leave its length out.
      const length = start === 1 ? long : start || size - at;
      if (length < 8) return undefined;
      if (nameAt(head, 0) === 'moov') index ??= { durationMs: durationIn(head) };
      at += length;
    }
    return at === size ? index : undefined;
  } finally {
    await file.close();
  }
};

const nameAt = (bytes: Buffer, box: number) => bytes.toString('latin1', box + 4, box + 8);

/** The index begins with the film's own header, which in its usual, short form has 32-bit times. */
const durationIn = (index: Buffer) => {
  const header = 8;
  if (nameAt(index, header) !== 'mvhd' || index[header + 8] !== 0) return undefined;
  const [unitsPerSecond, units] = [20, 24].map((offset) => index.readUInt32BE(header + offset));
  return Math.round((units / unitsPerSecond) * 1000) || undefined;
};
