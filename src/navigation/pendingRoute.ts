/** The path that a signed-out visitor wanted to see, until sign-in returns to it. */
let pendingRoute: string | null = null;

/** Account deletion and the username step are never what somebody comes back for. */
const isReturnableRoute = (path: string) =>
  !path.includes('delete-account') && !path.includes('choose-username');

export const setPendingRoute = (path: string) => {
  if (isReturnableRoute(path)) pendingRoute = path;
};

export const consumePendingRoute = () => {
  const path = pendingRoute;
  pendingRoute = null;
  return path;
};
