import { isRecord } from './isRecord';

/** Whether the server sent a record that can be told from others; its further fields are trusted. */
export const hasId = <T extends { id: number }>(value: unknown): value is T =>
  isRecord(value) && typeof value.id === 'number';

/** What is no list holds none. */
export const withIds = <T extends { id: number }>(list: unknown): T[] =>
  Array.isArray(list) ? list.filter(hasId<T>) : [];
