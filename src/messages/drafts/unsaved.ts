/** Keeps on the device what the server may lack, in case the app ends before it connects again. */
import { asFlag, asNumber, asOpenRecord, asText } from '@/lib/readers';
import { cacheStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';
import type { ChatKey } from '@/store/chatKey';

export interface UnsavedDraft {
  text: string;
  date: number;
  /** It went out on an open connection, so the server may have it. */
  isHandedOver?: boolean;
}

const PREFIX = 'unsaved_draft:';

const prefixOf = (userId: number | null) => `${PREFIX}${userId}:`;

const asDraft = asOpenRecord(
  { text: asText, date: asNumber, isHandedOver: asFlag },
  'text',
  'date',
);

const parse = (stored: string | null) => {
  try {
    return asDraft(JSON.parse(stored ?? ''));
  } catch {
    return undefined;
  }
};

export const keepUnsaved = (
  userId: number | null,
  key: ChatKey,
  { text, date, isHandedOver }: UnsavedDraft,
) =>
  void cacheStorage
    .set(prefixOf(userId) + key, JSON.stringify({ text, date, isHandedOver }))
    .catch((error: unknown) => warnBg('drafts.keep', error));

export const dropUnsaved = (userId: number | null, key: ChatKey) =>
  void cacheStorage
    .remove(prefixOf(userId) + key)
    .catch((error: unknown) => warnBg('drafts.drop', error));

export const readUnsaved = async (userId: number | null): Promise<[ChatKey, UnsavedDraft][]> => {
  const prefix = prefixOf(userId);
  const names = await cacheStorage.keys(prefix);
  const drafts = await Promise.all(names.map(async (name) => parse(await cacheStorage.get(name))));
  return names.flatMap((name, i) => {
    const draft = drafts[i];
    return draft ? [[name.slice(prefix.length) as ChatKey, draft]] : [];
  });
};

/** Of all users. */
export const clearUnsavedDrafts = async () => {
  const names = await cacheStorage.keys(PREFIX);
  await Promise.all(names.map(cacheStorage.remove));
};
