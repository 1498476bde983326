import { asCount, asFlag, asRecord, asText, type Reader } from '@/lib/readers';
import { confirmed, request } from '@/lib/request';
import { confirmedChange } from '@/store/change';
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

type ImportResult = { ok: true } | { ok: false; error?: string };

/** Null when the channel has no import. */
export const getTelegramImportStatus =
  (channelId: number): AppThunk<Promise<ChannelImportStatus | null>> =>
  async () => {
    const { ok, fields } = await request('getChannelImportStatus', { channelId }, confirmed);
    return (ok && asStatus(fields.import)) || null;
  };

export const startTelegramImport =
  (channelId: number, tgLink: string): AppThunk<Promise<ImportResult>> =>
  async (dispatch) => {
    const reply = await request('startChannelImport', { channelId, tgLink }, confirmed);
    if (reply.ok) return { ok: true };
    if (reply.refused) return { ok: false, error: reply.errors[0] };
    // Only the answer may have been lost.
    const status = await dispatch(getTelegramImportStatus(channelId));
    const isRunning = !!status && !status.stopped && tgLink.includes(status.tgChannel);
    return isRunning ? { ok: true } : { ok: false, error: 'INTERNAL' };
  };

export const stopTelegramImport = (channelId: number) =>
  confirmedChange('stopChannelImport', { channelId });
