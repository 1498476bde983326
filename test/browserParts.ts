/** What Node lacks of a browser when an app sends files. */
import { request } from 'node:http';
import { Readable } from 'node:stream';
import type { ReadableStream } from 'node:stream/web';

interface Progress {
  loaded: number;
  total: number;
}

/** Only what uploads use of it. */
export class UploadRequest {
  readonly upload: { onprogress?: (event: Progress) => void } = {};
  status = 0;
  responseText = '';
  onload?: () => void;
  onerror?: () => void;
  private method = '';
  private address = '';
  private readonly headers: Record<string, string> = {};

  open(method: string, address: string) {
    Object.assign(this, { method, address });
  }

  setRequestHeader(name: string, value: string) {
    this.headers[name] = value;
  }

  send(body: Blob | FormData) {
    this.transfer(body).then(
      () => this.onload?.(),
      () => this.onerror?.(),
    );
  }

  private async transfer(body: Blob | FormData) {
    const packed = new Response(body);
    const type = packed.headers.get('content-type');
    const bytes = await packed.blob();
    const headers = {
      ...this.headers,
      ...(type && { 'Content-Type': type }),
      'Content-Length': bytes.size,
    };
    await new Promise((resolve, reject) => {
      const outgoing = request(this.address, { method: this.method, headers });
      outgoing.on('error', reject);
      outgoing.on('response', (answer) => {
        this.status = answer.statusCode ?? 0;
        answer.setEncoding('utf8');
        answer.on('data', (text: string) => (this.responseText += text));
        answer.on('end', resolve).on('error', reject);
      });
      let loaded = 0;
      Readable.fromWeb(bytes.stream() as ReadableStream)
        .on('data', (chunk: Uint8Array) => {
          loaded += chunk.length;
          this.upload.onprogress?.({ loaded, total: bytes.size });
        })
        .pipe(outgoing);
    });
  }
}

/** Four pixels wide and three high, as far as its head tells. */
export const JPEG = Buffer.from('ffd8ffc0000b080003000401011100ffda0008010100003f00ffd9', 'hex');
