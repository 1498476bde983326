import { readFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { Worker } from 'node:worker_threads';

/** In memory or on the disk. */
export type MediaFile = { type: string } & ({ bytes: Buffer } | { path: string; size: number });

const SMALL_PORTRAIT = 160;
const LARGE_PORTRAIT = 640;

/**
 * Relative to the page's own origin: the client turns "http://" addresses into "https://", for which
 * a local server has no certificate.
 */
const mediaAddress = (name: string) => `/media/${name}`;

const portraitAddress = (kind: string, id: number, size: number) =>
  mediaAddress(`portrait/${kind}-${id}-${size}.png`);

export const portraitsOf = (kind: 'person' | 'group' | 'channel' | 'bot', id: number) => ({
  avatar: portraitAddress(kind, id, SMALL_PORTRAIT),
  avatarLarge: portraitAddress(kind, id, LARGE_PORTRAIT),
});

export const photoAddress = (photo: { name: string; width: number; height: number }) =>
  mediaAddress(`photo/${encodeURIComponent(photo.name)}-${photo.width}x${photo.height}.png`);

export const isDrawnPhoto = (address: string) =>
  /^\/media\/photo\/[^/]+-\d+x\d+\.png$/.test(address);

export const clipAddress = (file: string) => mediaAddress(`clip/${file}`);

const CLIP_TYPES: Record<string, string> = { '.mp4': 'video/mp4', '.m4a': 'audio/mp4' };

const readClip = async (name: string): Promise<MediaFile | undefined> => {
  const type = CLIP_TYPES[extname(name)];
  const bytes = type && (await readFile(join(__dirname, 'clips', name)).catch(() => undefined));
  return bytes ? { type, bytes } : undefined;
};

interface Drawing {
  resolve(file: MediaFile | undefined): void;
  reject(error: Error): void;
}

/** Files by their address: what was stored, and pictures that are drawn when somebody first looks. */
export class Media {
  private readonly files = new Map<string, Promise<MediaFile | undefined>>();
  private painter?: Worker;
  /** What the painter was asked for, in the order in which it answers. */
  private drawings: Drawing[] = [];

  add(name: string, file: MediaFile) {
    const address = mediaAddress(name);
    this.files.set(address, Promise.resolve(file));
    return address;
  }

  get(address: string) {
    const known = this.files.get(address);
    if (known) return known;
    const [, kind, name] = /^\/media\/(portrait|photo|clip)\/([^/]+)$/.exec(address) ?? [];
    if (!kind) return undefined;
    const file = kind === 'clip' ? readClip(name) : this.draw(address);
    this.files.set(address, file);
    return file;
  }

  async close() {
    await this.painter?.terminate();
  }

  private draw(address: string) {
    this.painter ??= this.startPainter();
    this.painter.postMessage(address);
    return new Promise<MediaFile | undefined>((resolve, reject) => {
      this.drawings.push({ resolve, reject });
    });
  }

  private startPainter() {
    const file = JSON.stringify(join(__dirname, 'pictures', 'painter.ts'));
    // A thread doesn't inherit the loader for TypeScript.
    const painter = new Worker(`require('tsx/cjs'); require(${file})`, {
      eval: true,
      execArgv: [],
    });
    painter.unref();
    painter.on('message', (picture: Uint8Array | false) => {
      const file = picture && { type: 'image/png', bytes: Buffer.from(picture) };
      this.drawings.shift()?.resolve(file || undefined);
    });
    painter.on('error', (error: Error) => {
      this.painter = undefined;
      for (const { reject } of this.drawings.splice(0)) reject(error);
    });
    return painter;
  }
}
