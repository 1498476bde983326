// @vitest-environment jsdom
import { startServer } from '../../../server/start';
import { startClient } from '../../../test/client';

test('a username that was chosen on another device shows here, too', async () => {
  const server = await startServer({ quiet: true });
  const open = async () => {
    const device = await startClient(server, () => import('./requests'));
    await device.openAs(1);
    return device;
  };
  // Both devices are open before the name changes, so the first can't simply have loaded the new
  // one at its start.
  const [here, there] = [await open(), await open()];
  await there.dispatch(there.api.setUsername('anna_there'));
  // The change reaches the other device in its own time, hence the repeated look.
  await vi.waitFor(() => expect(here.state().auth.handle).toBe('anna_there'));
  for (const device of [here, there]) device.close();
  await server.close();
  expect(server.complaints).toEqual([]);
});
