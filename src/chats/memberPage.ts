export interface MemberPage {
  userIds: number[];
  /** How many others stand before them. Unknown when nobody asked for the page. */
  offset?: number;
  total?: number;
  hasMore?: boolean;
}

interface Members {
  all: number[];
  /** The last ones of all, whom no page has listed yet. */
  joined: number[];
}

/**
 * The page takes the place of those who stood there. Whoever of them it doesn't name has left the group, or
 * comes with a later page. Null for a page that would leave a gap, since somebody before it has left
 * while it was on its way.
 */
export const withMemberPage = ({ all, joined }: Members, page: MemberPage): Members | null => {
  const { userIds, offset, hasMore } = page;
  const onPage = new Set(userIds);
  const isElsewhere = (id: number) => !onPage.has(id);
  const listed = all.slice(0, all.length - joined.length);
  if (offset === undefined) {
    const stillNew = joined.filter(isElsewhere);
    return { all: [...new Set([...listed, ...userIds, ...stillNew])], joined: stillNew };
  }
  if (offset > listed.length) return null;

  const stillNew = offset && hasMore ? joined.filter(isElsewhere) : [];
  const before = listed.slice(0, offset).filter(isElsewhere);
  const behind = hasMore ? listed.slice(offset + onPage.size).filter(isElsewhere) : [];
  return { all: [...before, ...onPage, ...behind, ...stillNew], joined: stillNew };
};
