import type { Content } from './content/types';
import { startServer, type LocalServer } from './start';
import { TestClient } from './testClient';

/** A fresh server for each test of a file, and clients that go with it. Any complaint fails the test. */
export const serveTests = (content: Content) => {
  const clients: TestClient[] = [];
  const held = {
    server: undefined as unknown as LocalServer,
    /** A device of the person, admitted. */
    connect: async (userId: number) => {
      const client = new TestClient(held.server, held.server.tokenFor(userId));
      clients.push(client);
      await client.next('start');
      return client;
    },
  };

  beforeEach(async () => {
    held.server = await startServer({ content, quiet: true });
  });

  afterEach(async () => {
    for (const client of clients.splice(0)) client.close();
    const { complaints } = held.server;
    await held.server.close();
    expect(complaints).toEqual([]);
  });

  return held;
};
