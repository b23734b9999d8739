/** The windows of the store, which are lazy-loaded together once the battle is running. */
export { fragmentChoice } from './exchange.ts';
export { giftPack } from './giftPacks.ts';
export { mysteryOffer } from './mysteryOffer.ts';
export { skin } from './skins.ts';
export { vipDetails } from './vip.ts';
