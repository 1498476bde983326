import { JPEG, takeNodesFiles } from './browserParts';
import { WAIT_MS } from './patience.mts';

const keepJpeg = async () => {
  const { keepBlob } = await import('@/platform/files/blobFiles');
  return keepBlob(new Blob([JPEG], { type: 'image/jpeg' }));
};

// jsdom has no media queries; React Native for the web asks for the colour scheme.
if (typeof window !== 'undefined') {
  window.matchMedia ??= ((media: string) => ({
    matches: false,
    media,
    addEventListener() {},
    removeEventListener() {},
    addListener() {},
    removeListener() {},
  })) as never;
}

// On a busy machine a second, the package's own measure, is soon over.
const { waitFor } = vi;
vi.waitFor = (check, options) =>
  waitFor(check, typeof options === 'number' ? options : { timeout: WAIT_MS, ...options });

await takeNodesFiles();
// Both need a canvas.
vi.mock('@/platform/files/jpeg', () => ({ toJpeg: keepJpeg }));
vi.mock('@/platform/video/videoFrame', () => ({
  videoFrame: async () => ({ uri: await keepJpeg(), width: 4, height: 3 }),
}));
