/** Runs the local server at HOST and PORT, with the page of PAGE_DIR or of the bundler at BUNDLER_PORT. */
import { startServer } from './start';

const port = Number(process.env.PORT || 8080);

const run = async () => {
  const server = await startServer({
    port,
    host: process.env.HOST,
    pageDir: process.env.PAGE_DIR,
    bundlerPort: Number(process.env.BUNDLER_PORT) || undefined,
    stateFile: '.cache/server.json',
  });
  console.log(
    `${server.url}\nSign in with +7 000 000-00-01 to -09, or any new number that begins with +7 0.`,
  );
  console.log('The code is always 1111. Ctrl+C ends the server.');

  const end = async () => {
    await server.close();
    process.exit(0);
  };
  process.once('SIGINT', end);
  process.once('SIGTERM', end);
};

run().catch((error: NodeJS.ErrnoException) => {
  const isTaken = error.code === 'EADDRINUSE';
  console.error(isTaken ? `Port ${port} is taken. Choose another with PORT=…` : error);
  process.exit(1);
});
