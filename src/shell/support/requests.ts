/*
 * Asks the server which bot gives support and puts its id into the store.
 */
import { isRecord } from '@/lib/readers';
import { confirmed, request } from '@/lib/request';
import { needed } from '@/store/needed';

import { supportActions } from './slice';

export const fetchSupportInfo = needed(() => async (dispatch) => {
  const { ok, decided, fields } = await request('getSupportInfo', {}, confirmed);
  // Leaves before the dispatch, so after a failure botId stays missing, which means not asked yet,
  // and doesn't become null, which means there is no bot.
  if (!ok) return decided;
  const botId = isRecord(fields.support) ? fields.support.botId : null;
  // Zero, negative numbers and anything that isn't a number are stored as null, like an absent
  // bot.
  dispatch(supportActions.botIdReceived(typeof botId === 'number' && botId > 0 ? botId : null));
  return true;
});
