/** The oldest unread mention that is loaded. */
export function pickMentionTarget(
  mentionIds: readonly number[],
  loadedIds: readonly number[],
): { id: number } | null {
  if (mentionIds.length === 0) return null;
  const loaded = new Set(loadedIds);
  // Ids that aren't loaded drop out first: mentions 5 and 9 with 9 and 12 loaded give { id: 9 }.
  const reachable = mentionIds.filter((id) => loaded.has(id));
  // The lowest id counts as the oldest. The length check matters, as Math.min() of nothing is
  // Infinity.
  return reachable.length > 0 ? { id: Math.min(...reachable) } : null;
}
