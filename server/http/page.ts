/*
 * Serves a built page from a folder, keeping in memory what it has read. A request path is
 * resolved below the root and looked up there; if that yields nothing and the request looks like a
 * route, the index answers instead, otherwise 404. The file found then goes out as 304, gzipped or
 * plain, depending on the request's headers.
 */
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { basename, extname, join, resolve, sep } from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';

import { sendBytes, sendNothing } from './answer';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.mjs': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.webmanifest': 'application/manifest+json',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.wasm': 'application/wasm',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.mp4': 'video/mp4',
};

/**
 * Only `text` is tied to the start; the others match anywhere, as in `image/svg+xml`. Types left
 * out, such as PNG, WOFF and MP4, are compressed already.
 */
const SHRINKS = /^text|json|svg|ttf|otf|wasm/;

/** The bundler puts a hash of the content into these names. */
const HASHED_NAME = /[.-][\da-f]{20,}\./;

interface PageFile {
  type: string;
  bytes: Buffer;
  zipped?: Buffer;
  /**
   * Sent as the ETag, so the quotes belong to it.
   */
  version: string;
  caching: string;
}

/** Serves the folder of the built page, and its index for every route of the app. */
export const pageServer = (folder: string) => {
  const root = resolve(folder);
  const files = new Map<string, PageFile>();

  const load = async (path: string): Promise<PageFile | undefined> => {
    // Asked on every request, even for a known file, so that a rebuilt page is noticed without a
    // restart.
    const facts = await stat(path).catch(() => undefined);
    if (!facts?.isFile()) return undefined;
    // Size and time of change in base 36: 1000 bytes give `"rs-…"`. A change in either makes the
    // file be read and zipped again.
    const version = `"${facts.size.toString(36)}-${facts.mtimeMs.toString(36)}"`;
    const known = files.get(path);
    if (known?.version === version) return known;

    const bytes = await readFile(path);
    const type = TYPES[extname(path).toLowerCase()] ?? 'application/octet-stream';
    const zipped = SHRINKS.test(type) ? await promisify(gzip)(bytes) : undefined;
    const caching = HASHED_NAME.test(basename(path))
      ? 'public, max-age=31536000, immutable'
      : 'no-cache';
    const file = { type, bytes, zipped, version, caching };
    files.set(path, file);
    return file;
  };

  return async (request: IncomingMessage, response: ServerResponse, path: string) => {
    // `join` resolves `..`, so the check below sees where the path really ends.
    const wanted = join(root, path);
    // The separator matters: without it, a sibling `/srv/page-old` would pass for being inside
    // `/srv/page`.
    const isInside = wanted === root || wanted.startsWith(root + sep);
    // The second half lets a browser open a route with a dot in it, such as `/user/a.b`, since it
    // asks for HTML.
    const isRoute = !extname(path) || !!request.headers.accept?.includes('text/html');
    const file =
      (isInside && (await load(wanted))) || (isRoute && (await load(join(root, 'index.html'))));
    if (!file) return sendNothing(response, 404);

    const headers = {
      ETag: file.version,
      Vary: 'Accept-Encoding',
      'Cache-Control': file.caching,
    };
    // The headers go with the 304 too, so the browser keeps the same version and caching rule.
    if (request.headers['if-none-match'] === file.version) {
      response.writeHead(304, headers).end();
    } else if (file.zipped && /\bgzip\b/.test(request.headers['accept-encoding'] ?? '')) {
      // Ranges and lengths are counted in the zipped bytes here.
      const zipped = { type: file.type, bytes: file.zipped };
      sendBytes(request, response, zipped, { ...headers, 'Content-Encoding': 'gzip' });
    } else {
      sendBytes(request, response, file, headers);
    }
  };
};
