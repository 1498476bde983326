import { useState } from 'react';

import { selectUploadItem } from '@/media/uploads/selectors';
import { useAppSelector } from '@/store/hooks';

/** It stays to be seen on the way out, when it may have been sent or removed already. */
export const useShownItem = (mediaKey: string, clientKey: string) => {
  const item = useAppSelector(selectUploadItem(mediaKey, clientKey));
  const [last, setLast] = useState(item);
  if (item && item !== last) setLast(item);
  return item ?? last;
};
