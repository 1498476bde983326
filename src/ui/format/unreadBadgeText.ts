/** The text of an unread badge, or null when there is none to show. */
export function unreadBadgeText(count: number) {
  const whole = Math.floor(count);
  if (!Number.isFinite(whole) || whole <= 0) return null;
  return whole > 99 ? '99+' : String(whole);
}
