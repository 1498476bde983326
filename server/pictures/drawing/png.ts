import { crc32, deflateSync } from 'node:zlib';

/** Writes red, green and blue of every pixel; `grain` adds a film-like noise of so many steps of 255. */
export function encodePng(pixels: Float32Array, width: number, height: number, grain: number) {
  const stride = width * 3 + 1;
  const bytes = new Uint8Array(stride * height);
  const row = new Uint8ClampedArray(width * 3);
  let noise = 0x9e3779b9;
  for (let y = 0; y < height; y++) {
    noise = roundRow(pixels, y * row.length, row, grain, noise);
    packRow(row, bytes, y * stride);
  }
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  // Eight bits, red green blue, and the only compression, filter set and order that there are.
  header.set([8, 2, 0, 0, 0], 8);
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(bytes, { level: 2 })),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function roundRow(
  pixels: Float32Array,
  start: number,
  row: Uint8ClampedArray,
  grain: number,
  noise: number,
) {
  for (let x = 0; x < row.length; x += 3) {
    noise ^= noise << 13;
    noise ^= noise >>> 17;
    noise ^= noise << 5;
    const shift = (noise / 0x80000000) * grain;
    row[x] = pixels[start + x] + shift;
    row[x + 1] = pixels[start + x + 1] + shift;
    row[x + 2] = pixels[start + x + 2] + shift;
  }
  return noise;
}

/** The "Sub" filter: each byte as the difference to the pixel on its left, which packs far better. */
function packRow(row: Uint8ClampedArray, bytes: Uint8Array, start: number) {
  bytes[start] = 1;
  for (let x = 0; x < 3; x++) bytes[start + 1 + x] = row[x];
  for (let x = 3; x < row.length; x++) bytes[start + 1 + x] = row[x] - row[x - 3];
}

function chunk(type: string, data: Buffer) {
  const body = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const result = Buffer.alloc(body.length + 8);
  result.writeUInt32BE(data.length, 0);
  result.set(body, 4);
  result.writeUInt32BE(crc32(body), body.length + 4);
  return result;
}
