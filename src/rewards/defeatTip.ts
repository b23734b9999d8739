import type { WindowKind } from '../contracts/windows.ts';
import { random } from '../core/chance.ts';
import { isOpen } from '../core/features.ts';
import { offerPack, packLeft } from '../core/giftPacks.ts';
import { now } from '../core/now.ts';
import { PAGE } from '../data/pages.ts';
import { bottom, Global, Guide, game, Main, PlayerInfo, runs } from '../singletons.ts';
import { defeatTipLayout, type Remedy } from './defeatTipLayout.ts';

const toResearch = () => bottom.btnEvent(undefined, PAGE.research);

/** Opens automatic merging. If that is locked or already running, points to the build button instead. */
function toMerging(): void {
  if (isOpen('automatic') && !runs.autoCompose.on) Main.open('autoCompose', true);
  else if (!Guide?.lesson) Guide?.point(bottom.node.find('buildBtn')!.find('face')!);
}

/** Where each remedy leads, and whether the player has unlocked it. */
const REMEDIES: Readonly<Record<Remedy, { open(): boolean; go(): void }>> = {
  merge: { open: () => true, go: toMerging },
  research: { open: () => isOpen('strengthening'), go: toResearch },
  store: {
    open: () => isOpen('store'),
    go: () => bottom.btnEvent(undefined, PAGE.store),
  },
  map: { open: () => isOpen('editing'), go: () => game.editMap() },
  technology: { open: () => isOpen('strengthening'), go: toResearch },
  stone: { open: () => isOpen('runes'), go: () => Main.open('stoneNode') },
  doubleDamage: {
    open: () => !game.doubleDamage && isOpen('doubleDamage'),
    go: () => Main.open('doubleDamageNode'),
  },
};

/** On the first defeat, puts the store's pack for it on offer. Returns whether the player can buy that pack. */
function isFirstDefeat(): boolean {
  const { userData } = PlayerInfo;
  if (!userData.firstDie) return false;
  offerPack('losePack');
  delete userData.firstDie;
  PlayerInfo.saveUserData('userData');
  return packLeft('losePack') > 0;
}

/** Returns whether to offer help, by chance. While double damage is running, it is also limited to once in a while. */
const helpComes = (): boolean =>
  !Global.payGame && random() < 0.5 && !(game.doubleDamage && PlayerInfo.userData.helpFullTime > 0);

/** Popup after a defeat with ways to grow stronger. A player who closes it without taking one may be offered help. */
export const dieTip: WindowKind = {
  bundles: ['shared'],
  battlePageOnly: true,
  single: true,
  // Leave time to see the palace in ruins.
  delay: 0.7,
  make() {
    const offersPack = isFirstDefeat();
    const open = (Object.keys(REMEDIES) as Remedy[]).filter((way) => REMEDIES[way].open());
    const { node, parts } = defeatTipLayout(open);
    let answered = false;
    const answer = (then: () => void) => {
      answered = true;
      node.close(then);
    };
    for (const [at, way] of open.entries()) parts.ways[at].tapped = () => answer(REMEDIES[way].go);
    parts.todayNoTip.changed = () => {
      PlayerInfo.userData.dieTipClosed = now();
      PlayerInfo.saveUserData('userData');
      node.close();
    };
    node.onClosed(() => {
      if (answered) return;
      if (offersPack) Main.open('giftPack', 'losePack');
      else if (helpComes()) Main.open('getHelpfullGift');
    });
    return node;
  },
};
