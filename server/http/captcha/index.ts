/** Stands in for the outside captcha service: the page that apps show, and in it the widget's frame. */
import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { join } from 'node:path';

import { CAPTCHA_BRIDGE } from '@/session/captcha/bridge';

import type { Backend } from '../../backend';
import { exactly, filledText, optional, record } from '../../check';
import { sendJson, sendNothing } from '../answer';

const readQuery = record({
  sitekey: filledText,
  hl: exactly('ru'),
  test: optional(exactly('true')),
});

/** The phone's app puts its script into the page. A browser can't, so a framed page brings it. */
const FRAMED_BRIDGE = `if (parent !== window) {
  window.ReactNativeWebView = { postMessage: (text) => parent.postMessage(text, '*') };
  ${CAPTCHA_BRIDGE}
}`;

const send = (response: ServerResponse, type: string, content: string | Buffer) =>
  response
    .writeHead(200, { 'Content-Type': `text/${type}; charset=utf-8`, 'Cache-Control': 'no-store' })
    .end(content);

const sendPage = async (response: ServerResponse, name: string) =>
  send(response, 'html', await readFile(join(__dirname, name)));

export const answerCaptcha = async (
  { faults, captchaTokens }: Backend,
  { method, url = '' }: IncomingMessage,
  response: ServerResponse,
) => {
  const { pathname, searchParams } = new URL(url, 'http://here');
  switch (`${method} ${pathname}`) {
    case 'GET /webview':
      readQuery(Object.fromEntries(searchParams), 'query');
      return faults.captchaIsBlank ? send(response, 'html', '') : sendPage(response, 'page.html');
    case 'GET /webview/bridge.js':
      return send(response, 'javascript', FRAMED_BRIDGE);
    case 'GET /webview/widget':
      return sendPage(response, 'widget.html');
    case 'POST /webview/pass':
      return sendJson(response, { token: captchaTokens.issue() });
    default:
      return sendNothing(response, 404);
  }
};
