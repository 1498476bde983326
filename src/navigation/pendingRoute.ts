interface PendingRoute {
  path: string;
  /** Who had opened it; null for a visitor. */
  userId: number | null;
}

/** What a signed-out visitor wanted to see, until sign-in returns to it. */
let pendingRoute: PendingRoute | null = null;

/** Account deletion and the username step are never what somebody comes back for. */
const isReturnableRoute = (path: string) =>
  !path.includes('delete-account') && !path.includes('choose-username');

export const setPendingRoute = (path: string, userId: number | null = null) => {
  if (isReturnableRoute(path)) pendingRoute = { path, userId };
};

/** Null when it was somebody else's. */
export const consumePendingRoute = (userId: number | null) => {
  const pending = pendingRoute;
  pendingRoute = null;
  return pending && (pending.userId ?? userId) === userId ? pending.path : null;
};
