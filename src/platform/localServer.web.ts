/** The page comes from the local server; a build step that renders without a page has no origin. */
export const localServer =
  typeof location === 'undefined' ? 'http://localhost:8080' : location.origin;
