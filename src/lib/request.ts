import { EMIT_TIMEOUT_MS, Messenger } from '@/lib/messenger';
import { type Repeatable, Unheard } from '@/lib/requestsUnderWay';
import { warnBg } from '@/lib/warnBg';

import { isRecord } from './readers';
import { twice } from './twice';
import { noteChange, untilAnswered } from './untilAnswered';
import type { SessionRequests, SignInRequests } from '../../server/requests';

export type { SessionRequests };

type Fields = Readonly<Record<string, unknown>>;

export interface Outcome {
  /** The server answered and didn't refuse; a reply without a `status` refuses by its `error`. */
  ok: boolean;
  refused: boolean;
  /** It went out and wasn't answered, so nobody knows what became of it. */
  unheard: boolean;
  /** The first error code, "UNKNOWN" when the server names none, "NETWORK" when it is silent. */
  code: string;
  errors: string[];
  /** Whether sending the same again may help. */
  retryable: boolean;
  /**
   * For questions: granted, or refused with a reason that will still hold the next time. Until then whoever needs
   * the answer asks again, since silence and any other refusal may pass.
   */
  decided: boolean;
  raw: unknown;
  /** The reply's fields, none when it isn't a record; unchecked, like the reply itself. */
  fields: Fields;
  /** Why there is no reply. */
  error?: unknown;
}

/** Timed out or not connected. */
export const silence = (error: unknown): Outcome => ({
  ok: false,
  refused: false,
  unheard: error instanceof Unheard,
  code: 'NETWORK',
  errors: [],
  retryable: true,
  decided: false,
  raw: undefined,
  fields: {},
  error,
});

interface Options {
  timeoutMs?: number;
  /** Only a truthy `status` is a success: any other reply is a refusal. */
  needsStatus?: boolean;
  /** For questions: asked each time before it goes out. */
  isWanted?: () => boolean;
}

/** What was asked about isn't there, isn't open to this user, or can't be asked for like that. */
const LASTING =
  /NOT_FOUND$|NOT_VERIFIED$|DISABLED$|^(UNAUTHORIZED|FORBIDDEN|NOT_A_MEMBER|MALFORMED|INVALID|BAD_.*)$/;

/** Otherwise the second of two requests that end something is refused because the first has ended it. */
const MAY_NOT = /^(FORBIDDEN|UNAUTHORIZED|INTERNAL)$|LIMIT/;

/** For requests whose replies say by their `status` whether they were granted. */
export const confirmed = { needsStatus: true } satisfies Options;

/** Requests without fields, or with none that they need, may leave them out. */
type Arguments<Fields> =
  Record<string, never> extends Fields
    ? [fields?: Fields, options?: Options]
    : [fields: Fields, options?: Options];

const requestOn =
  <Requests>(event: 'message' | 'auth') =>
  async <T extends keyof Requests & string>(
    type: T,
    ...[fields, options = {}]: Arguments<Requests[T]>
  ): Promise<Outcome> => {
    const { needsStatus = false } = options;
    const again = twice(type);
    const payload: Fields = { type, ...fields };
    const send = (
      timeoutMs = options.timeoutMs ?? EMIT_TIMEOUT_MS,
      isRepeatable: Repeatable = again === 'asks' && (options.isWanted ?? true),
    ) => Messenger.emit(event, payload, timeoutMs, isRepeatable);
    noteChange(payload);
    try {
      if (again !== 'same' && again !== 'ends') return judge(await send(), needsStatus);
      const { reply, isRepeated } = await untilAnswered(payload, send);
      const outcome = judge(reply, needsStatus);
      const isGone = outcome.refused && !outcome.retryable && !MAY_NOT.test(outcome.code);
      const isDone = isRepeated && again === 'ends' && isGone;
      return isDone ? { ...outcome, ok: true, refused: false } : outcome;
    } catch (error) {
      warnBg(type, error);
      return silence(error);
    }
  };

/**
 * Sends a request and waits for its acknowledgement; never rejects. `fields` go beside the type:
 * `request('getChat', { data: { chatId, chatType } })` for a request that nests them. A change whose answer gets
 * lost is sent again, where that does no harm (`lib/twice`).
 */
export const request = requestOn<SessionRequests>('message');

/** The same for whoever isn't signed in yet. */
export const signInRequest = requestOn<SignInRequests>('auth');

const noticeOn =
  <Requests>(event: 'message' | 'auth') =>
  <T extends keyof Requests & string>(type: T, fields: Requests[T]) =>
    Messenger.send(event, { type, ...fields });

/** For what the server doesn't acknowledge. Without a connection it goes out with the next one. */
export const notice = noticeOn<SessionRequests>('message');
export const signInNotice = noticeOn<SignInRequests>('auth');

const judge = (raw: unknown, needsStatus: boolean): Outcome => {
  const fields = isRecord(raw) ? raw : {};
  // Some refusals, those of calls among them, have an `error` and no `status`.
  const refused = fields.status === false || (!fields.status && (needsStatus || !!fields.error));
  const errors = codesOf(fields);
  const retryable = fields.retryable === true;
  return {
    ok: !refused,
    refused,
    unheard: false,
    code: errors[0] ?? 'UNKNOWN',
    errors,
    retryable,
    decided: !refused || (!retryable && errors.some((code) => LASTING.test(code))),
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
