import { guarded } from '../engine/failures.ts';
import { channel } from './channel.ts';

/** What the page of a channel offers besides a bridge. Any of it may be missing, fail, or answer nonsense. */
interface Page {
  wxPay?: { goCustomer?(player: { playerId: string; name: string }): unknown };
  lx?: { getPaySupportPlatform?(answer: (list: unknown) => void): unknown };
  rptPayInfo?(...payment: unknown[]): void;
  /** The name of a release, and the version of each bundle by its name. */
  gameVesionConfig?: Readonly<Record<string, unknown>>;
}

interface Player {
  id: number;
  name: string;
}

const page = globalThis as Page;

/** They become parts of an address. */
const isPlain = (it: unknown): it is string | number =>
  ['string', 'number'].includes(typeof it) && /^[\w-][\w.-]*$/.test(String(it));

/** Where the page wants a bundle to come from. */
export function releaseOf(bundle: string): { release: string; version: string } | undefined {
  const { name, [bundle]: version } = page.gameVesionConfig ?? {};
  return isPlain(name) && isPlain(version) ? { release: String(name), version: String(version) } : undefined;
}

let payments: readonly unknown[] = [];

/** The list is a text; it comes at once or later. */
function keepPayments(list: unknown): void {
  if (typeof list !== 'string') return;
  const named: unknown = JSON.parse(list);
  payments = Array.isArray(named) ? named : [];
}

export function askForPayments(): void {
  payments = [];
  if (!channel.namesPayments) return;
  const answer = (list: unknown) => guarded(() => keepPayments(list));
  guarded(() => answer(page.lx?.getPaySupportPlatform?.(answer)));
}

export const hasPayments = (): boolean => !channel.namesPayments || payments.length > 0;

/** Opens a talk with the people behind the channel. */
export function askService({ id, name }: Player): void {
  guarded(() => page.wxPay?.goCustomer?.({ playerId: String(id), name }));
}

export interface Payment {
  id: number;
  yuan: number;
  /** When it was ordered, in ms. */
  at: number;
}

/** The page counts what is sold in it. The empty places are for what only a shop of its own would know. */
export function reportPayment({ id, yuan, at }: Payment, player: Player): void {
  guarded(() => page.rptPayInfo?.(1, id, String(id), '', '', yuan, yuan, yuan, at, 1, '', '', player.name, player.id));
}
