import { asRecord, type Fields, orNull, type Reader, type Shape } from '@/lib/readers';

import type { AppStore } from './types';

/** What the server pushes. Most types carry their body in `data`, a few beside the type. */
export interface ServerEvent {
  type: string;
  data?: unknown;
  [field: string]: unknown;
}

type EventHandler = (event: ServerEvent, store: AppStore) => void;
/** By event type. */
export type EventHandlers = Record<string, EventHandler>;

type Handle<Body> = (body: Body, store: AppStore) => void;

/** Handles events with such a body. Any other is the server's fault, and the bridge reports it. */
export const onBody =
  <Body>(read: Reader<Body>, handle: Handle<Body>): EventHandler =>
  (event, store) => {
    const body = read(event.data ?? event);
    if (body === undefined) throw new Error(`malformed body of ${event.type}`);
    handle(body, store);
  };

/** The same for a body of these fields. */
export const on = <S extends Shape>(shape: S, handle: Handle<Fields<S>>) =>
  onBody(asRecord(shape), handle);

/** For events that mean nothing here unless they have all of these fields. */
export const onlyWith = <S extends Shape>(shape: S, handle: Handle<Fields<S>>) =>
  onBody(orNull(asRecord(shape)), (body, store) => body && handle(body, store));
