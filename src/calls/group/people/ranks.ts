/** Who may act on whom in a group call. */
const CallRank = { None: 0, Moderator: 1, GroupAdmin: 2, Initiator: 3 } as const;
type Rank = (typeof CallRank)[keyof typeof CallRank];

export interface CallRightsContext {
  callerId: number | null;
  moderatorIds: number[];
  /** The owner and the administrators of the group. */
  groupAdminIds: number[];
  memberIds: number[];
}

/** The highest that the user holds. */
const rankOf = (context: CallRightsContext, userId: number): Rank => {
  if (!context.memberIds.includes(userId)) return CallRank.None;
  if (context.callerId === userId) return CallRank.Initiator;
  if (context.groupAdminIds.includes(userId)) return CallRank.GroupAdmin;
  return context.moderatorIds.includes(userId) ? CallRank.Moderator : CallRank.None;
};

export const canModerate = (context: CallRightsContext, actor: number) =>
  rankOf(context, actor) > CallRank.None;

const isOtherMember = ({ memberIds }: CallRightsContext, actor: number, target: number) =>
  actor !== target && memberIds.includes(target);

/** To mute them, to make or unmake them a moderator, to remove them. */
export const mayActOn = (context: CallRightsContext, actor: number, target: number) =>
  isOtherMember(context, actor, target) && rankOf(context, actor) > rankOf(context, target);

export const mayAskToUnmute = (context: CallRightsContext, actor: number, target: number) =>
  isOtherMember(context, actor, target) && canModerate(context, actor);
