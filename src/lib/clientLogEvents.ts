/*
 * Turns what callers report into ClientLogEvent records for the log's queue; nothing is stored or
 * sent here. Errors go through describeError, which settles on a message and, if there is one, a
 * stack, while the texts of image failures lose their queries. Area and message together form the
 * queue's dedup key, so the image, perf and funnel builders put just a name in the message and
 * leave the details to the context.
 */
import type { ClientLogEvent } from '@/lib/clientLogQueue';

type Context = Record<string, unknown>;

export const buildErrorEvent = (error: unknown, area: string): ClientLogEvent => ({
  level: 'error',
  area,
  ...describeError(error),
});

export const buildImageEvent = (
  surface: string,
  address: string,
  error?: unknown,
): ClientLogEvent => {
  // Queries go before the cut, so the 300 characters are spent on what remains. A missing error
  // gives an empty text, and the field is then left out.
  const nativeError = withoutQueries(textOf(error)).slice(0, 300);
  return {
    level: 'warn',
    area: 'image-load',
    message: `image-failed:${surface}`,
    context: {
      surface,
      host: hostOf(address).slice(0, 100),
      path: beforeQuery(address).slice(0, 300),
      ...(nativeError && { nativeError }),
    },
  };
};

/** A missing error means that the upload went well; null is an error like any other value. */
export const buildUploadEvent = (context: Context, error?: unknown): ClientLogEvent =>
  error === undefined
    ? { level: 'info', area: 'media-upload', message: `upload-ok:${context.kind}`, context }
    : { ...buildErrorEvent(error, 'media-upload'), context };

export const buildCallEvent = (
  level: ClientLogEvent['level'],
  message: string,
  context: Context,
): ClientLogEvent => ({ level, area: 'call-media', message, context });

export const buildPerfEvent = (name: string, context: Context): ClientLogEvent => ({
  level: 'info',
  area: 'perf',
  message: `perf:${name}`,
  context,
});

export const buildFunnelEvent = (stage: string, context?: Context): ClientLogEvent => ({
  level: 'info',
  area: 'invite-funnel',
  message: `stage:${stage}`,
  ...(context && { context }),
});

const describeError = (error: unknown) => {
  if (!(error instanceof Error))
    return { message: typeof error === 'string' ? error : asJson(error) };
  // An Error without a message goes by its name: new TypeError() gives "TypeError".
  const message = error.message || error.name || 'Error';
  return error.stack ? { message, stack: error.stack } : { message };
};

const asJson = (value: unknown) => {
  try {
    // JSON.stringify returns undefined for undefined itself, functions and symbols; String gives
    // them a text.
    return JSON.stringify(value) ?? String(value);
  } catch {
    // Reached when JSON.stringify throws, as it does for a cycle or a BigInt: 10n gives "10".
    return String(value);
  }
};

const textOf = (error: unknown) => (typeof error === 'string' ? error : String(error ?? ''));

/** Queries may hold keys to the media. */
const beforeQuery = (address: string) => address.split('?', 1)[0];

const withoutQueries = (text: string) => text.replace(/https?:\/\/\S+/gi, beforeQuery);

const hostOf = (address: string) => {
  const [, scheme, host] = /^([a-z][a-z\d+.-]*):\/\/([^/]*)/i.exec(beforeQuery(address)) ?? [];
  return host || (scheme?.toLowerCase() === 'file' ? 'file' : 'unknown');
};
