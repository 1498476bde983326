import { open } from 'node:fs/promises';

const MATROSKA = 0x1a45dfa3;

/** False for what is no video, or was cut off. Most are MPEG-4: boxes that begin with length and name. */
export const isWholeVideo = async (path: string) => {
  const file = await open(path);
  try {
    const { size } = await file.stat();
    let hasIndex = false;
    let at = 0;
    while (at < size) {
      const head = Buffer.alloc(16);
      await file.read(head, 0, head.length, at);
      const start = head.readUInt32BE(0);
      if (at === 0 && start === MATROSKA) return true;
      const long = Number(head.readBigUInt64BE(8));
      // The last one may leave its length out.
      const length = start === 1 ? long : start || size - at;
      if (length < 8) return false;
      hasIndex ||= head.toString('latin1', 4, 8) === 'moov';
      at += length;
    }
    return hasIndex && at === size;
  } finally {
    await file.close();
  }
};
