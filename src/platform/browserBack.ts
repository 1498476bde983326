/** There is no browser around the app, and its own ways back ask the router. */
export const holdBrowserBack = (_path: string, _ask: (goOn: () => void) => void) => () => {};
