/*
 * Builds small JPEGs segment by segment and checks the size that pictureFacts reads from them, or
 * that it gives nothing for a damaged one.
 */
import { pictureFacts } from './pictureFacts';

/**
 * The length counts its own two bytes but not the marker. Its high byte is fixed at 0, so the
 * content may have at most 253 bytes.
 */
const segment = (marker: number, ...content: number[]) => [
  0xff,
  marker,
  0,
  content.length + 2,
  ...content,
];
const text = (letters: string) => [...Buffer.from(letters)];

const exif = (orientation: number) => {
  const entry = [0x12, 1, 3, 0, 1, 0, 0, 0, orientation, 0, 0, 0];
  return segment(0xe1, ...text('Exif\0\0II'), 42, 0, 8, 0, 0, 0, 1, 0, ...entry);
};
/**
 * Holds the markers of a scan and of the end as mere content, which a reader must skip by the
 * segment's length.
 */
const thumbnail = segment(0xe2, 0xff, 0xda, 0xff, 0xd9);
const frame = segment(0xc0, 8, 0, 30, 0, 40, 1);
const scan = [...segment(0xda, 1), 7, 7, 7];
const end = [0xff, 0xd9];

const jpeg = (...parts: number[][]) => Buffer.from([0xff, 0xd8, ...parts.flat()]);

test.each([
  ['lies as the sensor saw it', jpeg(exif(1), frame, scan, end), [40, 30]],
  ['is turned by its note', jpeg(exif(6), frame, scan, end), [30, 40]],
  ['has a film behind it', jpeg(frame, scan, end, text('ftyp'), [0xff, 0xda]), [40, 30]],
  ['was cut off behind its thumbnail', jpeg(thumbnail, frame, scan), undefined],
  ['was cut off before its picture', jpeg(exif(1)), undefined],
  ['is empty', Buffer.alloc(0), undefined],
])('a JPEG that %s', (_, bytes, size) => {
  const facts = pictureFacts(bytes);
  expect(facts && [facts.width, facts.height]).toEqual(size);
});

test('a crafted picture keeps nobody waiting', () => {
  const empty = Array(12).fill(0);
  // Each note claims 65,535 entries, and there are 30,000 notes: some two billion steps if all
  // were read. The reader keeps the first note's answer, even a false one, and reads no other.
  const notes = segment(0xe1, ...text('Exif\0\0II'), 42, 0, 8, 0, 0, 0, 0xff, 0xff, ...empty);
  const bytes = Buffer.concat([
    Buffer.from([0xff, 0xd8]),
    ...Array(30_000).fill(Buffer.from(notes)),
    Buffer.from([...frame, ...scan, ...end]),
  ]);
  expect(pictureFacts(bytes)).toMatchObject({ width: 40, height: 30 });
});
