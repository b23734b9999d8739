import { PORT } from '../src/matches/net/protocol.ts';
import { startServer } from './server.ts';

// Ignore log errors: a full disk or a closed pipe must not end running matches.
for (const log of [process.stdout, process.stderr]) log.on('error', () => {});

const { env } = process;
const numberIn = (text = '') => (/^\d+$/.test(text) ? Number(text) : undefined);
const port = numberIn(env.PORT) ?? PORT;

const server = await startServer({ port, host: env.HOST, maxMatches: numberIn(env.MAX_MATCHES) }).catch(
  ({ code, message }) => {
    const taken = `Port ${port} is taken: end what uses it, or name another one in PORT.`;
    console.error(code === 'EADDRINUSE' ? taken : `The server can't start: ${message}`);
    process.exit(1);
  },
);
console.log(`matches at port ${server.port}`);

let ending = false;
for (const signal of ['SIGTERM', 'SIGINT']) {
  process.on(signal, async () => {
    // Ctrl+C sends two signals, one from the terminal and one from npm. The second must not interrupt the shutdown.
    if (ending) return;
    ending = true;
    await server.close();
    process.exit();
  });
}
