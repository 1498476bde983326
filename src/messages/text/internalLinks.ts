/** The service's own web pages, which the app shows itself. */
import { config } from '@/lib/config';
import { sanitizeStartPayload, sanitizePostParam } from '@/navigation/routeParams';

interface InternalRoute {
  pathname: string;
  params: Record<string, string>;
}

const hostOf = (authority: string) =>
  authority
    .slice(authority.lastIndexOf('@') + 1)
    .replace(/:.*/, '')
    .toLowerCase()
    .replace(/^www\./, '');

const hostOfAddress = (address: string) =>
  hostOf(/^https?:\/\/([^/?#]*)/i.exec(address)?.[1] ?? '');

/** Read at each use: tests and the local server move. */
const isOwnHost = (host: string) =>
  host !== '' &&
  [config.webBaseUrl, config.shortLinkBaseUrl].some((address) => hostOfAddress(address) === host);

/** Null for what starts with another scheme, or names a port without any. */
const withoutScheme = (address: string) => {
  const end = address.indexOf('://');
  if (end >= 0) return /^https?$/i.test(address.slice(0, end)) ? address.slice(end + 3) : null;
  return /^[a-z\d][a-z\d+.-]*:/i.test(address) ? null : address;
};

/** What a link to a post or to a bot with a payload says after its "?". */
const queryParams = (query = '') => {
  const valueOf = (name: string) =>
    query
      .split('&')
      .find((field) => field.startsWith(`${name}=`))
      ?.slice(name.length + 1);
  const post = sanitizePostParam(valueOf('post'));
  const start = sanitizeStartPayload(valueOf('start'));
  return { ...(post && { post }), ...(start && { start }) };
};

const parse = (address: string): InternalRoute | null => {
  const [page, query] = (withoutScheme(address)?.split('#')[0] ?? '').split('?');
  const [authority, ...path] = page.split('/');
  if (!isOwnHost(hostOf(authority))) return null;

  const segments = path.filter(Boolean);
  if (segments[0] === 'chat') segments.shift();
  if (segments.length !== 2) return null;
  const [kind, name] = [segments[0], decodeURIComponent(segments[1])];
  if (kind === 's') return { pathname: '/s/[code]', params: { code: name } };
  const handle = name.replace(/^@/, '');
  if (kind !== 'u' || !handle) return null;
  return { pathname: '/u/[handle]', params: { handle, ...queryParams(query) } };
};

/** The screen that a link to one of the service's own pages opens. */
export const parseInternalLink = (value: unknown): InternalRoute | null => {
  if (typeof value !== 'string') return null;
  try {
    return parse(value.trim());
  } catch {
    // A broken percent escape.
    return null;
  }
};
