import type { ChatType } from '@/store/chatKey';

import type { Backend } from '../backend';
import { exactly, id, oneOf, record, type Fields, type Values } from '../check';
import type { Connection } from '../live/connections';
import type { Person } from '../world/records';

export interface Caller {
  backend: Backend;
  connection: Connection;
}

export interface Session extends Caller {
  person: Person;
}

/** Checks a payload and gives back what carries it out and returns the reply. */
export type RequestType<Who> = (type: string, payload: unknown) => (caller: Who) => unknown;

/**
 * `fields` are everything beside `type`. What `handle` returns is the reply; requests that the
 * protocol doesn't acknowledge return nothing.
 */
const request =
  <Who>() =>
  <V extends object>(
    fields: Fields<V>,
    handle: (fields: Values<V>, caller: Who) => unknown,
  ): RequestType<Who> =>
  (type, payload) => {
    const { type: known, ...values } = record({ type: exactly(type), ...fields })(payload, '');
    return (caller) => handle(values as unknown as Values<V>, caller);
  };

/** For the socket event "auth". */
export const signInRequest = request<Caller>();

/** For the socket event "message", which only signed-in people use. */
export const sessionRequest = request<Session>();

export const refusal = (...errors: unknown[]) => ({ status: false, errors });

export const chatType = oneOf<ChatType>('user', 'group', 'channel', 'bot', 'external-resource');

export const chatFields = { chatId: id, chatType };
