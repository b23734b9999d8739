import { PORT } from '../src/matches/net/protocol.ts';
import { startServer } from './server.ts';

// Ignore log errors: a full disk or a closed pipe must not end running matches.
for (const log of [process.stdout, process.stderr]) log.on('error', () => {});

const { env } = process;
/** Returns the number in an environment variable, or undefined if it is missing or invalid. */
const readNumber = (text = '') => (/^\d+$/.test(text) ? Number(text) : undefined);
const port = readNumber(env.PORT) ?? PORT;

const server = await startServer({ port, host: env.HOST, maxMatches: readNumber(env.MAX_MATCHES) }).catch(
  ({ code, message }) => {
    const portInUse = `Port ${port} is in use. Stop the program that uses it, or set PORT to another one.`;
    console.error(code === 'EADDRINUSE' ? portInUse : `The server can't start: ${message}`);
    process.exit(1);
  },
);
console.log(`The match server listens on port ${server.port}`);

let isStopping = false;
for (const signal of ['SIGTERM', 'SIGINT']) {
  process.on(signal, async () => {
    // Ctrl+C can send two signals, from the terminal and from npm. The second must not interrupt the shutdown.
    if (isStopping) return;
    isStopping = true;
    await server.close();
    process.exit();
  });
}
