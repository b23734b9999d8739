/** What opens from the store, as one piece of code that comes once the battle runs. */
export { fragmentChoice } from './exchange.ts';
export { giftPack } from './giftPacks.ts';
export { mysteryOffer } from './mysteryOffer.ts';
export { skin } from './skins.ts';
export { vipDetails } from './vip.ts';
