/*
 * Encodes four pictures as JPEG inside the page and gives the server as many addresses as asked
 * for, which share those four files. The page must be allowed to read the pictures' pixels, since
 * a canvas that drew one from a foreign origin without permission refuses `toDataURL`.
 */
import type { Page } from 'playwright-core';

import { photoAddress } from '../../server/media';
import type { Attachment } from '../../src/messages/types';
import type { App } from '../browser/browser';

const SHAPES = [
  { name: 'lake-sunset', width: 1280, height: 960 },
  { name: 'misty-mountains', width: 960, height: 1280 },
  { name: 'sunflowers', width: 1280, height: 720 },
  { name: 'cake', width: 1000, height: 1000 },
];

/** As cameras make them; each under an address of its own, so that a browser reads every one anew. */
export const takePhotos = async (app: App, page: Page, count: number): Promise<Attachment[]> => {
  const pictures = await Promise.all(
    SHAPES.map((shape) =>
      page.evaluate(async (address) => {
        const picture = new Image();
        picture.src = address;
        // Before the picture has loaded, the size read below would be 0.
        await picture.decode();
        const canvas = document.createElement('canvas');
        [canvas.width, canvas.height] = [picture.width, picture.height];
        canvas.getContext('2d')!.drawImage(picture, 0, 0);
        return canvas.toDataURL('image/jpeg', 0.85).split(',')[1];
      }, photoAddress(shape)),
    ),
  );
  const files = pictures.map((picture) => ({
    type: 'image/jpeg',
    bytes: Buffer.from(picture, 'base64'),
  }));
  return Array.from({ length: count }, (_, i) => {
    // Goes 0, 3, 2, 1 and over again, so neighbours differ in shape.
    const shape = (i * 7) % SHAPES.length;
    const { width, height } = SHAPES[shape];
    const url = app.server.media.add(`bench/${i}.jpg`, files[shape]);
    return { type: 'image', url, width, height };
  });
};
