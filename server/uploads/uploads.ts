import { randomBytes, randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import type { MediaFile } from '../media';

interface Upload {
  owner: number;
  /** Where everybody finds the file. */
  address: string;
  file: MediaFile;
  width?: number;
  height?: number;
  durationMs?: number;
  /** Videos take a while until they can be played. */
  isReady: boolean;
}

/** An address to which one file may be sent, by whoever knows it. */
interface SignedAddress {
  owner: number;
  /** Only videos have a number for an id. */
  isVideo: boolean;
  /** Milliseconds. */
  expiresAt: number;
  /** Once it has come. */
  stored?: { path: string; size: number };
  /** Once it was announced. */
  id?: string | number;
}

const ADDRESS_LIFE_MS = 10 * 60_000;

/** What people have sent up. The files stay until the server ends. */
export class Uploads {
  private folder?: string;
  /** By what the sender goes by: a photo's address, a video's number, the public id of all else. */
  private readonly known = new Map<string | number, Upload>();
  private readonly byAddress = new Map<string, Upload>();
  private readonly signed = new Map<string, SignedAddress>();

  newFile() {
    this.folder ??= mkdtempSync(join(tmpdir(), 'uploads-'));
    return join(this.folder, randomUUID());
  }

  /** Gives back the secret part of a new address. */
  sign(owner: number, isVideo: boolean) {
    const secret = randomBytes(24).toString('base64url');
    this.signed.set(secret, { owner, isVideo, expiresAt: Date.now() + ADDRESS_LIFE_MS });
    return secret;
  }

  /** For one file only, and for a while. */
  openAddress(secret: string) {
    const address = this.signed.get(secret);
    return address && !address.stored && address.expiresAt > Date.now() ? address : undefined;
  }

  signedAddress(secret: string) {
    return this.signed.get(secret);
  }

  add(id: string | number, upload: Upload) {
    this.known.set(id, upload);
    this.byAddress.set(upload.address, upload);
  }

  find(id: string | number) {
    return this.known.get(id);
  }

  /** Nothing there yet while the file is being prepared. */
  fileAt(address: string) {
    const upload = this.byAddress.get(address);
    return upload?.isReady ? upload.file : undefined;
  }

  /** Whatever can't be played yet can be from now on; false when there is nothing of the kind. */
  finishAll() {
    const waiting = [...this.known.values()].filter(({ isReady }) => !isReady);
    for (const upload of waiting) upload.isReady = true;
    return waiting.length > 0;
  }

  close() {
    if (this.folder) rmSync(this.folder, { recursive: true, force: true });
  }
}

const ENDINGS: Record<string, string> = { 'image/jpeg': 'jpg', 'audio/mp4': 'm4a' };

export const uploadAddress = (type: string) =>
  `/media/upload/${randomUUID()}.${ENDINGS[type] ?? type.split('/')[1]}`;
