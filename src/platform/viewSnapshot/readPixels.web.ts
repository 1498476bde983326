import type { View } from 'react-native';

import type { Size } from '@/lib/geometry';

import { copyElement } from './copyElement';
import { captureSizeOptions, firstPixel, type Pixels } from './pixels';
import { embedPictures, styleSheetFor } from './standalone';

/** The view as it looks now. The browser draws it itself, as a part of an SVG picture. */
export async function readPixels(view: View, { width, height }: Size): Promise<Pixels> {
  const element = view as unknown as HTMLElement;
  const copy = copyElement(element, width, height);
  // Letters look different between two pixels, so the copy stands as far from a whole one as the view.
  const { x, y } = element.getBoundingClientRect();
  const [left, top] = [x, y].map(distanceFromPixel);
  copy.style.margin = `${top}px 0 0 ${left}px`;

  const size = { width: left + width, height: top + height };
  embedPictures(element, copy);
  const source = svg(copy, await styleSheetFor(element), size);
  const image = new Image();
  // Nothing else needs an escape, and there are fonts of half a megabyte in it.
  image.src = `data:image/svg+xml;charset=utf-8,${source.replace(/[%#]/g, encodeURIComponent)}`;
  await image.decode();
  return draw(image, size);
}

const distanceFromPixel = (at: number) =>
  Math.max(0, at - firstPixel(at, devicePixelRatio) / devicePixelRatio);

const svg = (content: Element, css: string, { width, height }: Size) => {
  const style = document.createElement('style');
  style.textContent = css;
  const [styles, html] = [style, content].map((node) =>
    new XMLSerializer().serializeToString(node),
  );
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><foreignObject width="100%" height="100%">${styles}${html}</foreignObject></svg>`;
};

/** Fonts and pictures within a picture load when it is drawn for the first time. */
const LOAD_MS = 20;

async function draw(image: CanvasImageSource, size: Size): Promise<Pixels> {
  const smaller = captureSizeOptions(size, devicePixelRatio);
  const scale = smaller ? smaller.width / size.width : devicePixelRatio;
  const width = smaller?.width ?? Math.ceil(size.width * scale);
  const height = smaller?.height ?? Math.ceil(size.height * scale);
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d');
  if (!context) throw new Error('No canvas');

  const paint = () => context.drawImage(image, 0, 0, size.width * scale, size.height * scale);
  paint();
  await new Promise((resolve) => setTimeout(resolve, LOAD_MS));
  context.clearRect(0, 0, width, height);
  paint();
  return { width, height, data: multiplied(context.getImageData(0, 0, width, height).data) };
}

const multiplied = (data: Uint8ClampedArray) => {
  for (let i = 0; i < data.length; i += 4) {
    const alpha = data[i + 3];
    if (alpha === 255) continue;
    for (let k = i; k < i + 3; k++) data[k] = (data[k] * alpha) / 255;
  }
  return new Uint8Array(data.buffer);
};
