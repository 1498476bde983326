import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { setTimeout as sleep } from 'node:timers/promises';

import type { Backend } from '../backend';
import { anyRecord, Malformed } from '../check';
import { notificationSound } from '../notificationSound';
import { readJson, sendBytes, sendNothing } from './answer';
import { api } from './api';
import { bundledPage, bundlerSocket } from './bundler';
import { answerCaptcha } from './captcha';
import { runCommand } from './devFaults';
import { pageServer } from './page';
import { answerUnfurl } from './unfurl';
import { isSignedPath, takeFile } from './uploads';

/** The page may come from a bundler's own server on another port. */
const allowOtherOrigins = (request: IncomingMessage, response: ServerResponse) => {
  response.setHeader('Access-Control-Allow-Origin', '*');
  if (request.method !== 'OPTIONS') return;
  const asked = request.headers['access-control-request-headers'];
  response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, POST, PUT');
  response.setHeader('Access-Control-Max-Age', '600');
  if (asked) response.setHeader('Access-Control-Allow-Headers', asked);
};

export interface PageSource {
  /** The built browser version. */
  pageDir?: string;
  /** Where a bundler serves it instead, on this machine. */
  bundlerPort?: number;
}

export const httpServer = (backend: Backend, { pageDir, bundlerPort }: PageSource) => {
  const servePage = pageDir && pageServer(pageDir);
  const serveBundled = bundlerPort && bundledPage(bundlerPort);

  const route = async (request: IncomingMessage, response: ServerResponse) => {
    const { method, url = '/' } = request;
    const path = decodeURIComponent(url.split('?')[0]);
    allowOtherOrigins(request, response);
    if (method === 'OPTIONS') return sendNothing(response, 204);
    if (method === 'POST' && path === '/dev/faults') {
      const { remoteAddress, localAddress } = request.socket;
      // From another machine of the network.
      if (remoteAddress !== localAddress) return sendNothing(response, 403);
      runCommand(await readJson(request, anyRecord), backend);
      return sendNothing(response, 204);
    }
    if (path.startsWith('/dev/pushes/')) {
      return backend.pushes.listen(path.slice('/dev/pushes/'.length), response);
    }
    if (backend.rooms.isFor(request)) return backend.rooms.answer(request, response);
    if (backend.faults.latencyMs) await sleep(backend.faults.latencyMs);
    if (method === 'POST' && Object.hasOwn(api, path)) return api[path](backend, request, response);
    if (method === 'PUT' && isSignedPath(path)) return takeFile(backend, request, response);
    if (path.startsWith('/media/')) {
      const address = url.split('?')[0];
      const file = backend.uploads.fileAt(address) ?? (await backend.media.get(address));
      if (!file) return sendNothing(response, 404);
      return sendBytes(request, response, file, { 'Cache-Control': 'public, max-age=86400' });
    }
    if (path === '/sounds/notification.mp3') return sendBytes(request, response, notificationSound);
    if (/^\/webview(\/|$)/.test(path)) return answerCaptcha(backend, request, response);
    if (path === '/unfurl')
      return answerUnfurl(backend, response, new URL(url, 'http://here').searchParams);
    if (serveBundled) return serveBundled(request, response);
    if (method !== 'GET' && method !== 'HEAD') return sendNothing(response, 405);
    return servePage ? servePage(request, response, path) : sendNothing(response, 404);
  };

  return (request: IncomingMessage, response: ServerResponse) =>
    route(request, response).catch((error: Error) => {
      // The client went away, or was cut off, in the middle of its request. Its socket may be gone by now.
      if (request.socket?.destroyed !== false) return;
      const isMalformed = error instanceof Malformed || error instanceof URIError;
      const what = isMalformed ? error.message : error.stack;
      backend.complain(`${request.method} ${request.url?.split('?')[0]}: ${what}`);
      if (response.headersSent) response.destroy();
      else sendNothing(response, isMalformed ? 400 : 500);
    });
};

/** Every WebSocket but those of Socket.IO, which takes its own. */
export const otherSockets = ({ rooms }: Backend, { bundlerPort }: PageSource) => {
  const toBundler = bundlerPort && bundlerSocket(bundlerPort);
  return (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    if (request.url?.startsWith('/socket.io/')) return;
    if (rooms.isFor(request)) rooms.connect(request, socket, head);
    else if (toBundler) toBundler(request, socket, head);
    else socket.destroy();
  };
};
