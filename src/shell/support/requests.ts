import { isRecord } from '@/lib/readers';
import { confirmed, request } from '@/lib/request';
import type { AppThunk } from '@/store/types';

import { supportActions } from './slice';

export const fetchSupportInfo = (): AppThunk<Promise<void>> => async (dispatch) => {
  const { ok, fields } = await request('getSupportInfo', {}, confirmed);
  if (!ok) return;
  const botId = isRecord(fields.support) ? fields.support.botId : null;
  dispatch(supportActions.botIdReceived(typeof botId === 'number' && botId > 0 ? botId : null));
};
