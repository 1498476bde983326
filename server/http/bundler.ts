import { request as ask, type IncomingMessage, type ServerResponse } from 'node:http';
import { connect } from 'node:net';
import type { Duplex } from 'node:stream';

import { sendNothing } from './answer';

const HOST = '127.0.0.1';

/** Takes the page from the bundler, which rebuilds it on every change. */
export const bundledPage =
  (port: number) => (request: IncomingMessage, response: ServerResponse) => {
    const { url: path, method, headers } = request;
    const passed = ask({ host: HOST, port, path, method, headers }, (answer) => {
      response.writeHead(answer.statusCode ?? 502, answer.headers);
      answer.pipe(response);
    });
    passed.on('error', () => sendNothing(response, 502));
    request.pipe(passed);
  };

/** The bundler tells the page of changes over WebSockets of its own. */
export const bundlerSocket =
  (port: number) =>
  ({ url = '', headers }: IncomingMessage, socket: Duplex, head: Buffer) => {
    const passed = connect(port, HOST, () => {
      const lines = Object.entries(headers).map(([name, value]) => `${name}: ${value}`);
      passed.write(`GET ${url} HTTP/1.1\r\n${lines.join('\r\n')}\r\n\r\n`);
      passed.write(head);
      passed.pipe(socket).pipe(passed);
    });
    passed.on('error', () => socket.destroy());
    socket.on('error', () => passed.destroy());
  };
