/** What Node lacks of a browser when an app sends files. */
import { Blob, File } from 'node:buffer';
import { once } from 'node:events';
import { type IncomingMessage, request } from 'node:http';
import { text } from 'node:stream/consumers';
import { pipeline } from 'node:stream/promises';
import { URL as NodeUrl } from 'node:url';

interface Progress {
  loaded: number;
  total: number;
}

const PIECE_BYTES = 64 * 1024;

async function* piecesOf(bytes: globalThis.Blob, tell: (sent: number) => void) {
  for (let sent = 0; sent < bytes.size; sent += PIECE_BYTES) {
    yield new Uint8Array(await bytes.slice(sent, sent + PIECE_BYTES).arrayBuffer());
    tell(Math.min(sent + PIECE_BYTES, bytes.size));
  }
}

/** Only what uploads use of it. */
class UploadRequest {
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
    const packed = new Response(body as BodyInit);
    const type = packed.headers.get('content-type');
    const bytes = await packed.blob();
    const outgoing = request(this.address, {
      method: this.method,
      headers: {
        ...this.headers,
        ...(type && { 'Content-Type': type }),
        'Content-Length': bytes.size,
      },
    });
    const tell = (loaded: number) => this.upload.onprogress?.({ loaded, total: bytes.size });
    const [[answer]] = await Promise.all([
      once(outgoing, 'response') as Promise<[IncomingMessage]>,
      pipeline(piecesOf(bytes, tell), outgoing),
    ]);
    this.status = answer.statusCode ?? 0;
    this.responseText = await text(answer);
  }
}

/** Four pixels wide and three high, as far as its head tells. */
export const JPEG = Buffer.from('ffd8ffc0000b080003000401011100ffda0008010100003f00ffd9', 'hex');

/** The least that the server takes for a video. */
export const MP4 = Buffer.from('\0\0\0\bmoov');

/** The page in tests brings files and forms of its own, which Node's requests don't take. */
export const takeNodesFiles = async () => {
  const form = await new Response(new URLSearchParams()).formData();
  const { createObjectURL, revokeObjectURL } = NodeUrl;
  Object.assign(URL, { createObjectURL, revokeObjectURL });
  const FormData = form.constructor;
  Object.assign(globalThis, { Blob, File, FormData, XMLHttpRequest: UploadRequest });
};
