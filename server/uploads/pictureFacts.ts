interface PictureFacts {
  type: 'image/jpeg' | 'image/png';
  width: number;
  height: number;
}

/** What the bytes show; nothing for a file that is no JPEG or PNG, or that was cut off. */
export const pictureFacts = (bytes: Buffer) => {
  try {
    return bytes.readUInt16BE(0) === 0xffd8 ? jpegFacts(bytes) : pngFacts(bytes);
  } catch (error) {
    // Read beyond the end.
    if (error instanceof RangeError) return undefined;
    throw error;
  }
};

const pngFacts = (bytes: Buffer): PictureFacts | undefined => {
  const isWhole = bytes.readUInt32BE(0) === 0x89504e47 && bytes.includes('IEND');
  const [width, height] = [bytes.readUInt32BE(16), bytes.readUInt32BE(20)];
  return isWhole ? { type: 'image/png', width, height } : undefined;
};

const [END, SCAN, EXIF] = [0xffd9, 0xffda, 0xffe1];
/** Other notes have the same marker. */
const EXIF_NAME = Buffer.from('Exif').readUInt32BE();
/** Huffman tables and the like have markers of the same range as the frames. */
const isFrame = (marker: number) =>
  marker >= 0xffc0 && marker <= 0xffcf && ![0xffc4, 0xffc8, 0xffcc].includes(marker);

const jpegFacts = (bytes: Buffer): PictureFacts | undefined => {
  let [width, height] = [0, 0];
  let isTurned: boolean | undefined;
  for (let at = 2; ; at += 2 + bytes.readUInt16BE(at + 2)) {
    const marker = bytes.readUInt16BE(at);
    if (marker < 0xff00) return undefined;
    if (marker === EXIF && bytes.readUInt32BE(at + 4) === EXIF_NAME) {
      isTurned ??= liesOnItsSide(bytes.subarray(at + 4));
    }
    if (isFrame(marker)) [height, width] = [bytes.readUInt16BE(at + 5), bytes.readUInt16BE(at + 7)];
    if (marker !== SCAN) continue;
    if (!width || !bytes.includes(Buffer.from([END >> 8, END & 0xff]), at)) return undefined;
    return {
      type: 'image/jpeg',
      ...(isTurned ? { width: height, height: width } : { width, height }),
    };
  }
};

const ORIENTATION = 0x0112;

/** Phones keep a picture as the sensor saw it, and note how to turn it. */
const liesOnItsSide = (exif: Buffer) => {
  const tiff = exif.subarray(6);
  const isLittle = tiff.toString('latin1', 0, 2) === 'II';
  const short = (at: number) => (isLittle ? tiff.readUInt16LE(at) : tiff.readUInt16BE(at));
  const start = isLittle ? tiff.readUInt32LE(4) : tiff.readUInt32BE(4);
  for (let entry = 0; entry < short(start); entry++) {
    const at = start + 2 + entry * 12;
    if (short(at) === ORIENTATION) return short(at + 8) > 4;
  }
  return false;
};
