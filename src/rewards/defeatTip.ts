import type { WindowKind } from '../contracts/windows.ts';
import { random } from '../core/chance.ts';
import { isOpen } from '../core/features.ts';
import { offerPack, packSecondsLeft } from '../core/giftPacks.ts';
import { now } from '../core/now.ts';
import { PAGE } from '../data/pages.ts';
import { bottom, Global, Guide, game, Main, PlayerInfo, runs, Store } from '../singletons.ts';
import { defeatTipLayout, type Remedy } from './defeatTipLayout.ts';

const openResearch = () => bottom.btnEvent(undefined, PAGE.research);

/** Opens automatic merging. If that is locked or already running, points to the build button instead. */
function openMerging(): void {
  if (isOpen('automatic') && !runs.autoCompose.on) Main.open('autoCompose', true);
  else if (!Guide?.lesson) Guide?.point(bottom.node.find('buildBtn')!.find('face')!);
}

/** Where each remedy leads, and whether the player can use it now. */
const REMEDIES: Readonly<Record<Remedy, { isUseful(): boolean; go(): void }>> = {
  merge: { isUseful: () => true, go: openMerging },
  research: { isUseful: () => isOpen('strengthening'), go: openResearch },
  store: { isUseful: () => isOpen('store'), go: () => Store!.show('welfare') },
  map: { isUseful: () => isOpen('editing'), go: () => game.editMap() },
  technology: { isUseful: () => isOpen('strengthening'), go: openResearch },
  stone: { isUseful: () => isOpen('runes'), go: () => Main.open('stoneNode') },
  doubleDamage: {
    isUseful: () => !game.doubleDamage && isOpen('doubleDamage'),
    go: () => Main.open('doubleDamageNode'),
  },
};

/** On the first defeat, puts the store's pack for it on offer. Returns whether the player can buy that pack. */
function offerFirstDefeatPack(): boolean {
  const { userData } = PlayerInfo;
  if (!userData.firstDie) return false;
  offerPack('losePack');
  delete userData.firstDie;
  PlayerInfo.saveUserData('userData');
  return packSecondsLeft('losePack') > 0;
}

/** Returns whether to offer help, by chance. While double damage is running, there is also a pause after each help. */
const shouldOfferHelp = (): boolean =>
  !Global.payGame && random() < 0.5 && !(game.doubleDamage && PlayerInfo.userData.helpFullTime > 0);

/** Popup after a defeat with ways to grow stronger. A player who closes it without taking one may be offered help. */
export const dieTip: WindowKind = {
  bundles: ['shared'],
  battlePageOnly: true,
  single: true,
  // Leave time to see the palace in ruins.
  delay: 0.7,
  make() {
    const offersPack = offerFirstDefeatPack();
    const remedies = (Object.keys(REMEDIES) as Remedy[]).filter((remedy) => REMEDIES[remedy].isUseful());
    const { node, parts } = defeatTipLayout(remedies);
    let hasChosen = false;
    for (const [at, remedy] of remedies.entries()) {
      parts.buttons[at].tapped = () => {
        hasChosen = true;
        node.close(REMEDIES[remedy].go);
      };
    }
    parts.todayNoTip.changed = () => {
      PlayerInfo.userData.dieTipClosed = now();
      PlayerInfo.saveUserData('userData');
      node.close();
    };
    node.onClosed(() => {
      if (hasChosen) return;
      if (offersPack) Main.open('giftPack', 'losePack');
      else if (shouldOfferHelp()) Main.open('getHelpfullGift');
    });
    return node;
  },
};
