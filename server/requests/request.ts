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

/** Who may ask, with which fields, for what. The app takes the fields' types from here, too. */
export interface RequestType<Who, V extends object = object> {
  /** Hands over the fields beside `type`, or throws what is wrong with them. */
  read: (type: string, payload: unknown) => V;
  /** Requests that the protocol doesn't acknowledge return nothing. */
  carryOut(fields: V, caller: Who): unknown;
}

/** `fields` are everything beside `type`. What `carryOut` returns is the reply. */
const request =
  <Who>() =>
  <V extends object>(
    fields: Fields<V>,
    carryOut: (fields: Values<V>, caller: Who) => unknown,
  ): RequestType<Who, Values<V>> => ({
    read(type, payload) {
      const { type: known, ...values } = record({ type: exactly(type), ...fields })(payload, '');
      return values as unknown as Values<V>;
    },
    carryOut,
  });

/** For the socket event "auth". */
export const signInRequest = request<Caller>();

/** For the socket event "message", which only signed-in people use. */
export const sessionRequest = request<Session>();

export const refusal = (...errors: unknown[]) => ({ status: false, errors });

export const chatType = oneOf<ChatType>('user', 'group', 'channel', 'bot', 'external-resource');

export const chatFields = { chatId: id, chatType };
