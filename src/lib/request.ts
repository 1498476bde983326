import { isRecord } from '@/lib/isRecord';
import { EMIT_TIMEOUT_MS, Messenger } from '@/lib/messenger';
import { warnBg } from '@/lib/warnBg';

type Fields = Readonly<Record<string, unknown>>;

/** The server answered, which need not mean success: replies without a `status` count as answers. */
interface Answer {
  ok: true;
  raw: unknown;
  /** The reply's fields, none when it isn't a record; unchecked, like the reply itself. */
  fields: Fields;
}

interface Refusal {
  ok: false;
  refused: true;
  /** The first error code, "UNKNOWN" when the server names none. */
  code: string;
  errors: string[];
  /** Whether sending the same again may help. */
  retryable: boolean;
  raw: unknown;
  fields: Fields;
}

/** Timed out or not connected: whether the server did what it was asked is not known. */
interface Silence {
  ok: false;
  refused: false;
  code: 'NETWORK';
  errors: string[];
  retryable: true;
  error: unknown;
}

export type Outcome = Answer | Refusal | Silence;

interface Options {
  /** `auth` carries the sign-in requests. */
  event?: 'message' | 'auth';
  timeoutMs?: number;
  /** For requests that succeed only with a truthy `status`: any other reply is a refusal. */
  needsStatus?: boolean;
}

/**
 * Sends a request and waits for its acknowledgement; never rejects. `fields` go beside the type:
 * `request('getChat', { data: { chatId, chatType } })` for a request that nests them.
 */
export const request = async (
  type: string,
  fields: object = {},
  { event = 'message', timeoutMs = EMIT_TIMEOUT_MS, needsStatus = false }: Options = {},
): Promise<Outcome> => {
  try {
    return judge(await Messenger.emit(event, { type, ...fields }, timeoutMs), needsStatus);
  } catch (error) {
    warnBg(type, error);
    return { ok: false, refused: false, code: 'NETWORK', errors: [], retryable: true, error };
  }
};

const judge = (raw: unknown, needsStatus: boolean): Answer | Refusal => {
  const fields = isRecord(raw) ? raw : {};
  const refused = fields.status === false || (needsStatus && !fields.status);
  if (!refused) return { ok: true, raw, fields };
  const errors = codesOf(fields);
  return {
    ok: false,
    refused: true,
    code: errors[0] ?? 'UNKNOWN',
    errors,
    retryable: fields.retryable === true,
    raw,
    fields,
  };
};

/** Codes come as a list of texts, as a list of records with a `key`, or as a single `error`. */
const codesOf = ({ errors, error }: Fields) => {
  const list = Array.isArray(errors) ? errors : [error];
  return list
    .map((entry: unknown) => (isRecord(entry) ? entry.key : entry))
    .filter((code) => typeof code === 'string' && code !== '') as string[];
};
