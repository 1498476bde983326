/** Runs the local server at HOST and PORT, with the page of PAGE_DIR or of the bundler at BUNDLER_PORT. */
import { networkInterfaces } from 'node:os';

import { startServer } from './start';

/**
 * With `||` an empty PORT counts as unset too, and gives 8080.
 */
const port = Number(process.env.PORT || 8080);
const host = process.env.HOST || '127.0.0.1';

/** What an app on a phone has to be built with. */
const adviceForPhones = () => {
  const isLocal = host === 'localhost' || host.startsWith('127.');
  if (isLocal) return 'HOST=0.0.0.0 lets phones in the same network in.';
  const addresses = Object.values(networkInterfaces()).flatMap((all) => all ?? []);
  const outside = addresses.find(({ family, internal }) => family === 'IPv4' && !internal);
  const address = `http://${host === '0.0.0.0' && outside ? outside.address : host}:${port}`;
  return `An app for phones in the same network:\n  SOCKET_URL=${address} API_BASE_URL=${address} script/android`;
};

const run = async () => {
  const server = await startServer({
    port,
    host,
    pageDir: process.env.PAGE_DIR,
    bundlerPort: Number(process.env.BUNDLER_PORT) || undefined,
    stateFile: '.cache/server.json',
    invitations: 'open',
  });
  console.log(
    `${server.url}\nSign in with +7 000 000-00-01 to -09, or any new number that begins with +7 0.`,
  );
  console.log(`The code is always 1111. Ctrl+C ends the server.\n${adviceForPhones()}`);

  const end = async () => {
    await server.close();
    process.exit(0);
  };
  // `once` removes the handler after the first signal, so a second Ctrl+C ends the process at
  // once, even if closing hangs.
  process.once('SIGINT', end);
  process.once('SIGTERM', end);
};

run().catch((error: NodeJS.ErrnoException) => {
  // A taken port gets a plain hint instead of a stack trace; both cases exit with 1.
  const isTaken = error.code === 'EADDRINUSE';
  console.error(isTaken ? `Port ${port} is taken. Choose another with PORT=…` : error);
  process.exit(1);
});
