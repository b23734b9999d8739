import { PORT } from '../src/matches/net/protocol.ts';
import { startServer } from './server.ts';

const server = await startServer({ port: Number(process.env.PORT) || PORT });
console.log(`matches at port ${server.port}`);
for (const signal of ['SIGTERM', 'SIGINT']) {
  process.once(signal, async () => {
    await server.close();
    process.exit();
  });
}
