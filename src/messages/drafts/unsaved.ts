/** Keeps on the device what the server may lack, in case the app ends before it connects again. */
import { asFlag, asNumber, asOpenRecord, asText } from '@/lib/readers';
import { cacheStorage } from '@/lib/storage';
import { userKey } from '@/lib/userStorage';
import { warnBg } from '@/lib/warnBg';
import type { ChatKey } from '@/store/chatKey';

export interface UnsavedDraft {
  text: string;
  date: number;
  /** It went out on an open connection, so the server may have it. */
  isHandedOver?: boolean;
}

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
) => {
  if (userId === null) return;
  cacheStorage
    .set(userKey('unsavedDraft', userId, key), JSON.stringify({ text, date, isHandedOver }))
    .catch((error) => warnBg('drafts.keep', error));
};

export const dropUnsaved = (userId: number | null, key: ChatKey) => {
  if (userId === null) return;
  cacheStorage
    .remove(userKey('unsavedDraft', userId, key))
    .catch((error) => warnBg('drafts.drop', error));
};

export const readUnsaved = async (userId: number | null): Promise<[ChatKey, UnsavedDraft][]> => {
  if (userId === null) return [];
  const prefix = userKey('unsavedDraft', userId);
  const names = await cacheStorage.keys(prefix);
  // One that can't be read keeps none of the others away.
  const read = async (name: string) => parse(await cacheStorage.get(name).catch(() => null));
  const drafts = await Promise.all(names.map(read));
  return names.flatMap((name, i) => {
    const draft = drafts[i];
    return draft ? [[name.slice(prefix.length) as ChatKey, draft]] : [];
  });
};
