import { isRecord } from '@/lib/isRecord';
import { sessionEvents } from '@/session/serverEvents';
import type { AppStore } from '@/store/types';

/** What the server pushes. Most types carry their fields in `data`; nothing but `type` is checked yet. */
export interface ServerEvent {
  type: string;
  data?: unknown;
}

export type EventHandler = (event: ServerEvent, store: AppStore) => void;

/** Each feature brings the handlers of its events; types that nobody knows are ignored. */
const handlers = new Map<string, EventHandler>(Object.entries({ ...sessionEvents }));

export const parseServerEvent = (raw: unknown): ServerEvent | null =>
  isRecord(raw) && typeof raw.type === 'string' ? (raw as unknown as ServerEvent) : null;

export const handleServerEvent = (store: AppStore, event: ServerEvent) =>
  handlers.get(event.type)?.(event, store);
