import { startServer, type LocalServer } from '../server/start';

/**
 * Hands a local server of its own to each test of the file, and fails when that has complained. The apps that a test
 * adds to the list are closed after it.
 */
export const withFreshServer = (take: (server: LocalServer) => void) => {
  const apps: { close: () => void }[] = [];
  let server: LocalServer;
  beforeEach(async () => {
    server = await startServer({ quiet: true });
    take(server);
  });
  afterEach(async () => {
    for (const app of apps.splice(0)) app.close();
    await server.close();
    expect(server.complaints).toEqual([]);
  });
  return apps;
};
