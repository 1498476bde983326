import { asCount, asFlag, asRecord, asText, type Reader } from '@/lib/readers';
import { confirmed, request } from '@/lib/request';
import { changeFor, confirmedChange } from '@/store/change';
import { make } from '@/store/making';
import type { AppThunk } from '@/store/types';

export interface ChannelImportStatus {
  /** The handle of the channel there, without the "@". */
  tgChannel: string;
  /** "backfill" while the history is copied, "follow" while new posts are watched. */
  phase: string;
  stopped: boolean;
  imported: number;
}

const asStatus: Reader<ChannelImportStatus> = asRecord({
  tgChannel: asText,
  phase: asText,
  stopped: asFlag,
  imported: asCount,
});

/** Null when the channel has no import, undefined when that can't be learnt. */
export const askForStatus = async (channelId: number) => {
  const { ok, fields } = await request('getChannelImportStatus', { channelId }, confirmed);
  return ok ? (asStatus(fields.import) ?? null) : undefined;
};

/** Null when the channel has no import. */
export const getTelegramImportStatus =
  (channelId: number): AppThunk<Promise<ChannelImportStatus | null>> =>
  async () =>
    (await askForStatus(channelId)) ?? null;

/** One of them is the channel's name, whether somebody has typed "@garden" or "https://t.me/s/Garden/5". */
const wordsIn = (link: string): string[] => link.toLowerCase().match(/\w+/g) ?? [];

export const startTelegramImport = (channelId: number, tgLink: string) =>
  make(
    ['startChannelImport', channelId, tgLink],
    changeFor('startChannelImport', { channelId, tgLink }, asRecord({})),
    () => async () => {
      const status = await askForStatus(channelId);
      if (!status) return status;
      const name = wordsIn(status.tgChannel).at(-1);
      return !status.stopped && name && wordsIn(tgLink).includes(name) ? {} : null;
    },
  );

export const stopTelegramImport = (channelId: number) =>
  confirmedChange('stopChannelImport', { channelId });
