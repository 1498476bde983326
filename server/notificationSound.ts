import type { MediaFile } from './media';

const SAMPLES_PER_SECOND = 11_025;
const SECONDS = 0.66;
const FADE_OUT_SECONDS = 0.1;
const ATTACK_SECONDS = 0.006;

/** A fourth upwards, in hertz; the second note sets in while the first still sounds. */
const NOTES = [
  { at: 0, pitch: 784 },
  { at: 0.12, pitch: 1046.5 },
];

/** Like a soft mallet on wood: the higher a partial, the quieter it is and the sooner it is gone. */
const PARTIALS = [
  { multiple: 1, loudness: 0.36, fadesIn: 0.14 },
  { multiple: 2, loudness: 0.05, fadesIn: 0.07 },
  { multiple: 4, loudness: 0.04, fadesIn: 0.025 },
];

const strike = (pitch: number, time: number) => {
  if (time < 0) return 0;
  const attack = Math.min(1, time / ATTACK_SECONDS);
  return PARTIALS.reduce(
    (sum, { multiple, loudness, fadesIn }) =>
      sum +
      attack *
        loudness *
        Math.exp(-time / fadesIn) *
        Math.sin(2 * Math.PI * pitch * multiple * time),
    0,
  );
};

const levelAt = (time: number) =>
  NOTES.reduce((sum, { at, pitch }) => sum + strike(pitch, time - at), 0) *
  Math.min(1, (SECONDS - time) / FADE_OUT_SECONDS);

/** One channel, 16 bits a sample. */
const wave = (samples: Int16Array): Buffer => {
  const header = Buffer.alloc(44);
  header.write('RIFF', 0);
  header.writeUInt32LE(36 + samples.byteLength, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(SAMPLES_PER_SECOND, 24);
  header.writeUInt32LE(2 * SAMPLES_PER_SECOND, 28);
  header.writeUInt16LE(2, 32);
  header.writeUInt16LE(16, 34);
  header.write('data', 36);
  header.writeUInt32LE(samples.byteLength, 40);
  return Buffer.concat([header, Buffer.from(samples.buffer)]);
};

/** Two short notes for a new message. Players go by the content type, not by the address's ending. */
export const notificationSound: MediaFile = {
  type: 'audio/wav',
  bytes: wave(
    Int16Array.from({ length: SECONDS * SAMPLES_PER_SECOND }, (_, index) =>
      Math.round(0x7fff * levelAt(index / SAMPLES_PER_SECOND)),
    ),
  ),
};
