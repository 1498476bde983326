/** Who takes part in a group call: one entry for each user, in an order that doesn't jump. */

export interface RosterEntry {
  uid: number;
  /** Of the participant on the media server; a user may be there more than once. */
  identity: string;
  isLocal: boolean;
}

interface RoomParticipant {
  identity: string;
  isLocal: boolean;
}

/** Identities begin with the user's id, and may go on after a colon. */
export const livekitUserId = (identity: string) => {
  const [digits] = identity.split(':', 1);
  const uid = /^\d+$/.test(digits) ? Number(digits) : NaN;
  return Number.isSafeInteger(uid) ? uid : null;
};

/** Of somebody who is there more than once, the first counts. */
export const buildCallRoster = (participants: readonly RoomParticipant[]) => {
  const roster = new Map<number, RosterEntry>();
  for (const { identity, isLocal } of participants) {
    const uid = livekitUserId(identity);
    if (uid !== null && !roster.has(uid)) roster.set(uid, { uid, identity, isLocal });
  }
  return [...roster.values()];
};

/** Who stays keeps their place; who comes, or comes back, goes to the end. */
export const stableRosterOrder = (
  previous: readonly RosterEntry[],
  next: readonly RosterEntry[],
) => {
  const left = new Map(next.map((entry) => [entry.uid, entry]));
  const stayed = previous.flatMap(({ uid }) => {
    const entry = left.get(uid);
    left.delete(uid);
    return entry ?? [];
  });
  return [...stayed, ...left.values()];
};

/** Whom the user has pinned, else whom a moderator shows to everybody. They may have left. */
export const resolveMainParticipant = (pinnedId: string | null, spotlightUserId: number | null) =>
  pinnedId ?? (spotlightUserId === null ? null : String(spotlightUserId));
