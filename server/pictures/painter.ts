/** Runs in a thread of its own: a large photo takes half a second, for which no request may wait. */
import { parentPort } from 'node:worker_threads';

import { drawPhoto, drawPortrait } from './index';

const LARGEST_SIDE = 2048;

const isDrawable = (side: string) => Number(side) > 0 && Number(side) <= LARGEST_SIDE;

const draw = (address: string) => {
  const portrait = /^\/media\/portrait\/(\w+)-(\d+)-(\d+)\.png$/.exec(address);
  if (portrait) {
    const [, kind, id, size] = portrait;
    return isDrawable(size) && drawPortrait(`${kind}:${id}`, Number(size));
  }
  const photo = /^\/media\/photo\/([^/]+)-(\d+)x(\d+)\.png$/.exec(address);
  if (!photo) return false;
  const [, name, width, height] = photo;
  const isFine = isDrawable(width) && isDrawable(height);
  return isFine && drawPhoto(decodeURIComponent(name), Number(width), Number(height));
};

parentPort?.on('message', (address: string) => parentPort?.postMessage(draw(address)));
