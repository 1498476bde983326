import { useState } from 'react';

/**
 * The share that the user has chosen. Without a choice the one on screen stays there when somebody else begins to
 * share, too.
 */
export const useShownShare = <T extends { id: string }>(
  shares: readonly T[],
  chosenId: string | null,
) => {
  const [shownId, setShownId] = useState<string | null>(null);
  const find = (wanted: string | null) => shares.find(({ id }) => id === wanted);
  const share = find(chosenId) ?? find(shownId) ?? shares.at(0);
  if (share && share.id !== shownId) setShownId(share.id);
  return share;
};
