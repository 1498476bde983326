import { createReadStream } from 'node:fs';
import type { IncomingMessage, OutgoingHttpHeaders, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';
import { setTimeout as sleep } from 'node:timers/promises';

import type { Backend } from '../backend';
import { Malformed, type Check } from '../check';
import type { MediaFile } from '../media';

const LONGEST_BODY = 1024 * 1024;

export const sendNothing = (response: ServerResponse, status: number) =>
  response.writeHead(status).end();

export const sendJson = (response: ServerResponse, body: object, status = 200) =>
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(JSON.stringify(body));

/** What was asked for has been done; how that is said is up to the server. */
export const sendDone = async (
  { habits }: Backend,
  response: ServerResponse,
  body?: object,
  usualStatus = body ? 200 : 204,
) => {
  const delayMs = habits.answerDelayMs();
  if (delayMs) await sleep(delayMs);
  const { status, told } = habits.overHttp(usualStatus, body);
  if (told) sendJson(response, told, status);
  else sendNothing(response, status);
};

/** The body as a record that passes the check; anything else is malformed. */
export const readJson = async <T>(request: IncomingMessage, check: Check<T>): Promise<T> => {
  const chunks: Buffer[] = [];
  let length = 0;
  for await (const chunk of request) {
    length += chunk.length;
    // Read to its end all the same: who still sends hears no answer.
    if (length <= LONGEST_BODY) chunks.push(chunk);
  }
  if (length > LONGEST_BODY) throw new Malformed('body is too long');
  let body: unknown;
  try {
    body = JSON.parse(Buffer.concat(chunks).toString());
  } catch {
    throw new Malformed('body is no JSON');
  }
  return check(body, '');
};

export const readBody = <T>(request: IncomingMessage, check: Check<T>) => {
  if (request.headers['content-type'] !== 'application/json') {
    throw new Malformed('Content-Type is not application/json');
  }
  return readJson(request, check);
};

/** Whose token comes with the request, if it has a valid one. */
export const signedIn = ({ tokens }: Backend, { headers }: IncomingMessage) => {
  const [, token = ''] = /^Bearer (.+)$/.exec(headers.authorization ?? '') ?? [];
  return tokens.read(token)?.user;
};

/** Whole, or the one range that the player asks for. */
export const sendBytes = (
  request: IncomingMessage,
  response: ServerResponse,
  file: MediaFile,
  headers: OutgoingHttpHeaders = {},
) => {
  const size = 'path' in file ? file.size : file.bytes.length;
  const common = { 'Content-Type': file.type, 'Accept-Ranges': 'bytes', ...headers };
  const range = rangeOf(request.headers.range, size);
  if (range === 'outside') {
    response.writeHead(416, { ...common, 'Content-Range': `bytes */${size}` }).end();
    return;
  }
  const { start, end } = range ?? { start: 0, end: size };
  response.writeHead(range ? 206 : 200, {
    ...common,
    'Content-Length': end - start,
    ...(range && { 'Content-Range': `bytes ${start}-${end - 1}/${size}` }),
  });
  if (request.method === 'HEAD') response.end();
  else if ('bytes' in file) response.end(file.bytes.subarray(start, end));
  else {
    // Players hang up as soon as they have enough.
    pipeline(createReadStream(file.path, { start, end: end - 1 }), response).catch(() => {});
  }
};

/** A header that names no single range asks for the whole file. */
const rangeOf = (header = '', size: number) => {
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(header.trim()) ?? [];
  if (!first && !last) return undefined;
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const end = first && last ? Math.min(size, Number(last) + 1) : size;
  if (first && last && Number(last) < start) return undefined;
  return start >= size ? 'outside' : { start, end };
};
