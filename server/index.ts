import { PORT } from '../src/matches/net/protocol.ts';
import { startServer } from './server.ts';

const { port } = await startServer({ port: Number(process.env.PORT) || PORT });
console.log(`matches at port ${port}`);
