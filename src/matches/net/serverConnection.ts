import { PORT, type Pushes, type Requests } from './protocol.ts';

/** The part of the WebSocket interface that the game uses. */
export interface Socket {
  readonly readyState: number;
  send(text: string): void;
  close(): void;
  onopen: (() => void) | null;
  onclose: (() => void) | null;
  onmessage: ((message: { data: unknown }) => void) | null;
}
export type OpenSocket = (address: string) => Socket;

/** Opens a WebSocket. Undefined if the environment has none. */
export const openSocket: OpenSocket | undefined =
  typeof WebSocket === 'undefined' ? undefined : (address) => new WebSocket(address) as unknown as Socket;

/** Returns the WebSocket address of a server. It is encrypted unless the setting says otherwise. */
export const addressOf = (server: string): string =>
  /^wss?:\/\//.test(server) ? server : `wss://${server}${/[:/]/.test(server) ? '' : `:${PORT}`}`;

const OPEN = 1;
const MAX_REQUEST_ID = 10_000;

interface Message {
  requestId?: number;
  action?: keyof Pushes;
  /** `state` 0: request refused, with the reason in `msg`. 1: answer to a request. 2: push message. */
  msg?: { state?: number; data?: unknown; msg?: string };
}
type ReplyCallback = (answer: unknown) => void;

type Handlers = { [Action in keyof Pushes]?: (data: Pushes[Action]) => void };

/** A connection to the match server. Each search for an opponent opens a new one. */
export class ServerConnection {
  /** Handlers for push messages, by action. */
  handlers: Handlers = {};
  /** Called when the connection is lost. */
  lost: () => void;
  /** Seconds since the last message from the server. `OnlineReferee` counts them. */
  secondsSilent = 0;
  readonly #socket: Socket | undefined;
  readonly #id: number;
  #nextRequestId = 1;
  /** Callbacks for pending requests, by request id. */
  readonly #pending = new Map<number, ReplyCallback>();
  #closed = false;

  constructor(open: OpenSocket, server: string, id: number, opened: () => void, lost: () => void) {
    this.#id = id;
    this.lost = lost;
    const reportLost = () => !this.#closed && this.lost();
    try {
      const socket = open(addressOf(server));
      socket.onopen = () => !this.#closed && opened();
      socket.onclose = reportLost;
      socket.onmessage = ({ data }) => this.#receive(data);
      this.#socket = socket;
    } catch {
      // The browser refuses to open this address from this page.
      queueMicrotask(reportLost);
    }
  }

  /** Sends a message. Messages to a closed connection are dropped. */
  send<Action extends keyof Requests>(action: Action, msg: Requests[Action], answered?: ReplyCallback): void {
    if (this.#closed || this.#socket?.readyState !== OPEN) return;
    if (answered) this.#pending.set(this.#nextRequestId, answered);
    this.#socket.send(JSON.stringify({ requestId: this.#nextRequestId, action, msg, id: this.#id }));
    this.#nextRequestId = (this.#nextRequestId % MAX_REQUEST_ID) + 1;
  }

  #receive(text: unknown): void {
    if (this.#closed) return;
    this.secondsSilent = 0;
    let message: Message;
    try {
      message = JSON.parse(String(text));
    } catch {
      return;
    }
    const { requestId = 0, action, msg } = message;
    if (msg?.state === 2) {
      if (action && Object.hasOwn(this.handlers, action)) (this.handlers[action] as (data: unknown) => void)(msg.data);
      return;
    }
    const answered = this.#pending.get(requestId);
    this.#pending.delete(requestId);
    if (msg?.state === 1) answered?.(msg);
    else if (msg?.state === 0) console.warn(`[request error]: ${msg.msg}`);
  }

  close(): void {
    this.#closed = true;
    this.#socket?.close();
  }
}
