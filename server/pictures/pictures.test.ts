/*
 * Checks the pictures by their encoded bytes. readPng walks the chunks, recomputes each checksum
 * and inflates the pixel data; the tests then compare the size it reports with the size they asked
 * for. Repeatability and variation are judged on the raw buffers instead, without decoding.
 */
import { crc32, inflateSync } from 'node:zlib';

import { describe, expect, it } from 'vitest';

import { drawPhoto, drawPortrait, photoNames } from './index';

/** Reads a PNG as strictly as a browser does; gives its size and how many colours it has. */
function readPng(png: Buffer) {
  expect(png.subarray(0, 8).toString('latin1')).toBe('\x89PNG\r\n\x1a\n');
  const chunks: { type: string; data: Buffer }[] = [];
  for (let at = 8; at < png.length;) {
    const length = png.readUInt32BE(at);
    expect(png.readUInt32BE(at + 8 + length)).toBe(crc32(png.subarray(at + 4, at + 8 + length)));
    const type = png.toString('latin1', at + 4, at + 8);
    chunks.push({ type, data: png.subarray(at + 8, at + 8 + length) });
    // Length, type and checksum take four bytes each, so an empty IEND still moves on by 12 and
    // ends the loop.
    at += 12 + length;
  }
  expect(chunks.map(({ type }) => type)).toEqual(['IHDR', 'IDAT', 'IEND']);
  const [width, height] = [chunks[0].data.readUInt32BE(0), chunks[0].data.readUInt32BE(4)];
  const bytes = inflateSync(chunks[1].data);
  // Every row starts with one filter byte: 64 by 64 pixels give (64 * 3 + 1) * 64 = 12352 bytes.
  expect(bytes).toHaveLength((width * 3 + 1) * height);
  // Counts distinct inflated bytes, which are mostly differences to the left pixel, so it measures
  // variety and cannot exceed 256.
  return { width, height, shades: new Set(bytes).size };
}

describe('portraits', () => {
  it.each(['person:1', 'someone new', 'group:101', 'channel:7', 'bot:301'])('%s', (seed) => {
    const png = drawPortrait(seed, 64);
    expect(readPng(png)).toMatchObject({ width: 64, height: 64 });
    expect(drawPortrait(seed, 64).equals(png)).toBe(true);
  });

  it('differ between all people of the world', () => {
    const faces = Array.from({ length: 12 }, (_, i) => drawPortrait(`person:${i + 1}`, 40));
    // Buffers in a Set would differ by identity; as strings, equal pictures collapse into one.
    expect(new Set(faces.map((face) => face.toString('base64'))).size).toBe(12);
  });
});

describe('photos', () => {
  it.each(photoNames)('%s is drawn in every format', (name) => {
    for (const [width, height] of [
      [160, 120],
      [90, 160],
      [101, 101],
    ]) {
      const picture = readPng(drawPhoto(name, width, height));
      expect(picture).toMatchObject({ width, height });
      expect(picture.shades).toBeGreaterThan(50);
    }
  });

  it('may have something blurred just beside them', () => {
    expect(readPng(drawPhoto('forest-road:13', 1200, 900)).width).toBe(1200);
  });

  it('are the same at every call, and vary with what follows the name', () => {
    const photo = drawPhoto('night-city', 160, 120);
    expect(drawPhoto('night-city', 160, 120).equals(photo)).toBe(true);
    expect(drawPhoto('night-city:2', 160, 120).equals(photo)).toBe(false);
  });
});
