import { PORT, type Pushes, type Requests } from './protocol.ts';

/** What a phone offers of a WebSocket. */
export interface Socket {
  readonly readyState: number;
  send(text: string): void;
  close(): void;
  onopen: (() => void) | null;
  onclose: (() => void) | null;
  onmessage: ((message: { data: unknown }) => void) | null;
}
export type OpenSocket = (address: string) => Socket;

/** None where the phone has no such thing. */
export const openSocket: OpenSocket | undefined =
  typeof WebSocket === 'undefined' ? undefined : (address) => new WebSocket(address) as unknown as Socket;

/** Encrypted, unless the address itself says otherwise. */
export const addressOf = (server: string): string =>
  /^wss?:\/\//.test(server) ? server : `wss://${server}${/[:/]/.test(server) ? '' : `:${PORT}`}`;

const OPEN = 1;
const MOST_REQUESTS = 10_000;

interface Pack {
  requestId?: number;
  action?: keyof Pushes;
  /** 0 refuses a request and says why in `msg`, 1 answers it, and 2 is what nobody has asked for. */
  msg?: { state?: number; data?: unknown; msg?: string };
}
type Answered = (answer: unknown) => void;

type Handlers = { [Action in keyof Pushes]?: (data: Pushes[Action]) => void };

/** A connection to the server, for one attempt to find a match. */
export class Line {
  /** What the pushes do, by their names. */
  handlers: Handlers = {};
  /** It has broken. */
  lost: () => void;
  /** Seconds since the server has said something, counted by whoever waits for it. */
  quiet = 0;
  readonly #socket: Socket | undefined;
  readonly #id: number;
  #request = 1;
  /** Who waits for an answer, by the number of the request. */
  readonly #waiting = new Map<number, Answered>();
  #closed = false;

  constructor(open: OpenSocket, server: string, id: number, opened: () => void, lost: () => void) {
    this.#id = id;
    this.lost = lost;
    const broken = () => !this.#closed && this.lost();
    try {
      const socket = open(addressOf(server));
      socket.onopen = () => !this.#closed && opened();
      socket.onclose = broken;
      socket.onmessage = ({ data }) => this.#receive(data);
      this.#socket = socket;
    } catch {
      // No browser opens such an address from this page.
      queueMicrotask(broken);
    }
  }

  /** What is said to a closed line is lost. */
  send<Action extends keyof Requests>(action: Action, msg: Requests[Action], answered?: Answered): void {
    if (this.#closed || this.#socket?.readyState !== OPEN) return;
    if (answered) this.#waiting.set(this.#request, answered);
    this.#socket.send(JSON.stringify({ requestId: this.#request, action, msg, id: this.#id }));
    this.#request = (this.#request % MOST_REQUESTS) + 1;
  }

  #receive(text: unknown): void {
    if (this.#closed) return;
    this.quiet = 0;
    let pack: Pack;
    try {
      pack = JSON.parse(String(text));
    } catch {
      return;
    }
    const { requestId = 0, action, msg } = pack;
    if (msg?.state === 2) {
      if (action && Object.hasOwn(this.handlers, action)) (this.handlers[action] as (data: unknown) => void)(msg.data);
      return;
    }
    const answered = this.#waiting.get(requestId);
    this.#waiting.delete(requestId);
    if (msg?.state === 1) answered?.(msg);
    else if (msg?.state === 0) console.warn(`[request error]: ${msg.msg}`);
  }

  close(): void {
    this.#closed = true;
    this.#socket?.close();
  }
}
