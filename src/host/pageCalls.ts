import { runSafely } from '../engine/failures.ts';
import { channel } from './channel.ts';

/**
 * Functions and data that the page of a channel may provide besides a bridge. Any of them may be missing, fail, or
 * return something invalid.
 */
interface Page {
  wxPay?: { goCustomer?(player: { playerId: string; name: string }): unknown };
  lx?: { getPaySupportPlatform?(answer: (list: unknown) => void): unknown };
  rptPayInfo?(...payment: unknown[]): void;
  /** The name of a release, and the version of each bundle by the bundle's name. */
  gameVesionConfig?: Readonly<Record<string, unknown>>;
}

interface Player {
  id: number;
  name: string;
}

const page = globalThis as Page;

/** Returns whether a value can safely become part of a URL. */
const isUrlSafe = (value: unknown): value is string | number =>
  ['string', 'number'].includes(typeof value) && /^[\w-][\w.-]*$/.test(String(value));

/** Returns the release and version of a bundle that the page asks for, if it does. */
export function releaseOf(bundle: string): { release: string; version: string } | undefined {
  const { name, [bundle]: version } = page.gameVesionConfig ?? {};
  return isUrlSafe(name) && isUrlSafe(version) ? { release: String(name), version: String(version) } : undefined;
}

let paymentMethods: readonly unknown[] = [];

/** Stores the payment methods, which the page lists in a JSON text. */
function parsePaymentMethods(list: unknown): void {
  if (typeof list !== 'string') return;
  const parsed: unknown = JSON.parse(list);
  paymentMethods = Array.isArray(parsed) ? parsed : [];
}

/** Asks the page for its payment methods. It may return them at once or call back later. */
export function requestPaymentMethods(): void {
  paymentMethods = [];
  if (!channel.listsPayments) return;
  const answer = (list: unknown) => runSafely(() => parsePaymentMethods(list));
  runSafely(() => answer(page.lx?.getPaySupportPlatform?.(answer)));
}

export const hasPaymentMethods = (): boolean => !channel.listsPayments || paymentMethods.length > 0;

/** Opens a chat with the channel's customer service. */
export function openCustomerService({ id, name }: Player): void {
  runSafely(() => page.wxPay?.goCustomer?.({ playerId: String(id), name }));
}

export interface Payment {
  id: number;
  yuan: number;
  /** Time of the order in ms. */
  at: number;
}

/** Reports a sale to the page, which counts them. The empty arguments are for data that the game doesn't have. */
export function reportPayment({ id, yuan, at }: Payment, player: Player): void {
  runSafely(() =>
    page.rptPayInfo?.(1, id, String(id), '', '', yuan, yuan, yuan, at, 1, '', '', player.name, player.id),
  );
}
