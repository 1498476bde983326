import {
  BufferTarget,
  Conversion,
  Input,
  MP4,
  Mp4OutputFormat,
  Output,
  QTFF,
  type Source,
} from 'mediabunny';

// All of the library comes through this file, in a script of its own.
export { BlobSource, CustomSource } from 'mediabunny';

/** Takes a part out of an MPEG-4 file without encoding anything anew. */
export const cutMp4 = async (source: Source, startMs: number, endMs: number) => {
  const input = new Input({ source, formats: [MP4, QTFF] });
  try {
    const target = new BufferTarget();
    const output = new Output({
      format: new Mp4OutputFormat({ fastStart: 'in-memory' }),
      target,
    });
    const cut = await Conversion.init({
      input,
      output,
      showWarnings: false,
      trim: { start: startMs / 1000, end: endMs / 1000 },
      copy: { mode: 'forced', boundaryPolicy: 'expand' },
    });
    const [lost] = cut.discardedTracks;
    if (!cut.isValid || lost) throw new Error(`trim: ${lost?.reason ?? 'no tracks'}`);
    await cut.execute();
    if (!target.buffer) throw new Error('trim: no result');
    return new Uint8Array(target.buffer);
  } finally {
    input.dispose();
  }
};
