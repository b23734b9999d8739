/*
 * Plays two roles, told apart by the first argument. Without one, it starts the server, forks this
 * script with the server's port, and notes the time of each game update sent. With one, it is the
 * forked process, which connects the devices. The parent waits until every device has had an
 * update, measures for a fixed time, stops the devices and prints delays and CPU use.
 */
import { fork } from 'node:child_process';
import { WebSocket } from 'ws';
import { startServer } from '../server/server.ts';
import { ServerConnection, type Socket } from '../src/matches/net/serverConnection.ts';

/**
 * Measures how late a full server sends its frames. Two hundred simulated devices run in another process. All of them
 * are in a battle and move a finger.
 */

const ROOMS = 100;
const SECONDS = 20;
const FRAME_MS = 1000 / 60;

function simulateDevice(port: number, id: number): void {
  const open = (address: string) => new WebSocket(address) as unknown as Socket;
  const connection = new ServerConnection(
    open,
    `ws://localhost:${port}`,
    id,
    () => connection.send('login', { id, name: 'p' }),
    process.exit,
  );
  const player = 1;
  let ready = false;
  // Each handler answers a message of the server with the step that follows, up to the battle.
  connection.handlers = {
    userInfo: () => connection.send('player_ready', { id } as never),
    gameBanPick: () => connection.send('gameBPLoaded', ''),
    waitBP: () => connection.send('playerBanPickOk', ''),
    gameStart: () => connection.send('gameLoaded', ''),
    gameUpdate() {
      // Updates keep coming, but only the first may start the timer.
      if (ready) return;
      ready = true;
      setInterval(() => connection.send('touchmove', { player, loc: [Math.random() * 600, Math.random() * 400] }), 50);
    },
  };
}

if (process.argv[2]) {
  for (let id = 1; id <= 2 * ROOMS; id++) simulateDevice(Number(process.argv[2]), id);
} else {
  const server = await startServer({ port: 0 });
  const sent = new Map<WebSocket, number[]>();
  const send = WebSocket.prototype.send as (this: WebSocket, text: string) => void;
  // Patched on the prototype before any device exists, so all sockets of this process are covered.
  WebSocket.prototype.send = function (this: WebSocket, text: string) {
    if (text.includes('"gameUpdate"')) {
      if (!sent.has(this)) sent.set(this, []);
      sent.get(this)!.push(performance.now());
    }
    send.call(this, text);
  } as never;
  const devices = fork(process.argv[1], [String(server.port)]);
  while (sent.size < 2 * ROOMS) await new Promise((done) => setTimeout(done, 100));
  const before = process.cpuUsage();
  await new Promise((done) => setTimeout(done, SECONDS * 1000));
  const { user, system } = process.cpuUsage(before);
  devices.kill();
  const delays = [...sent.values()].flatMap((times) => {
    // Subtracting each frame's ideal offset leaves the start it implies; the earliest one counts
    // as on time. Sent at 0, 20 and 33.3 ms, the frames are 0, 3.3 and 0 ms late.
    const starts = times.map((time, frame) => time - frame * FRAME_MS);
    const earliest = Math.min(...starts);
    return starts.map((start) => start - earliest);
  });
  delays.sort((a, b) => a - b);
  const percentile = (share: number) => `${delays[Math.floor(share * delays.length)].toFixed(1)} ms`;
  console.log(
    `${server.rooms} rooms, ${delays.length} frames: ${percentile(0.5)} late at the median, ${percentile(0.99)} at the 99th percentile`,
  );
  // Times are in microseconds: 4,000,000 over 20 seconds gives 20 %.
  console.log(`${Math.round((user + system) / SECONDS / 10_000)} % of a core`);
  await server.close();
  process.exit();
}
