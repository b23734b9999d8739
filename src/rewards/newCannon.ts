import type { WindowKind } from '../contracts/windows.ts';
import { isGod, kindOf } from '../core/cannonKinds.ts';
import { type Gain, mergeGains } from '../core/gains.ts';
import { resManager } from '../core/resManager.ts';
import { godTalentDesc, skillDesc, skillName } from '../data/skillTexts.ts';
import { after } from '../engine/clock.ts';
import { tween } from '../engine/tween.ts';
import { GameAudio, game, Main } from '../singletons.ts';
import { GameWindow } from '../ui/gameWindow.ts';
import { kindLook } from '../ui/pieceView.ts';
import { keepClear } from '../ui/toasts.ts';
import { playMerge } from './newCannonAnimation.ts';
import { arrangeCards, type NewCannonParts, newCannonLayout } from './newCannonLayout.ts';

const GOD_COLOUR = '#F38A3F';
/** Damage from the first talent level of gods and demons, in percent of the monster's remaining hit points. */
const FIRST_TALENT = 0.1;

/** Distance by which a god or demon cannon moves up to make room for its talent card. */
const TALENT_RISE = 250;
/** Duration of the animation that shows the cards, in seconds. */
const CARD_TIME = 0.2;

/** Number of new cannons from which the player can claim all of them with one tap. */
const CLAIM_ALL_FROM = 3;

function showCannon({ paoNode, nameLb }: NewCannonParts, id: number): void {
  paoNode.show(kindLook(id));
  nameLb.text = Main.getAttrById(id)!.name;
}

function showSkill(parts: NewCannonParts, id: number): void {
  const { skill, Grow } = Main.getAttrById(id)!;
  const isAdvanced = Grow !== '';
  const hasTalent = isGod(kindOf(id).lv);
  parts.skillN.active = skill !== '';
  parts.skillName.text = `${isAdvanced ? '高级' : ''}${skillName(Number(skill))}`;
  if (hasTalent) parts.skillName.colour = GOD_COLOUR;
  parts.gaojiLbNode.active = isAdvanced;
  parts.skillSprite.picture = `skill/${skill || 'none'}`;
  parts.skillDesc.text = skillDesc(Number(skill), isAdvanced);
  parts.tianfuN.active = hasTalent;
  parts.tfSkillDesc.text = godTalentDesc(FIRST_TALENT);
  arrangeCards(parts);
}

/** Shows the skill and talent cards, and then the buttons. */
function revealCards({ skillNode, tianfuN, allNode, foot, allBtn }: NewCannonParts): void {
  for (const card of [skillNode, tianfuN]) tween(card).to(CARD_TIME, { scale: 1, opacity: 255 }, 'quadOut').start();
  if (tianfuN.active) tween(allNode).by(CARD_TIME, { y: TALENT_RISE }, 'quadOut').start();
  after(CARD_TIME, () => {
    foot.active = true;
    allBtn.active = Main.waiting('getNewPao').length + 1 >= CLAIM_ALL_FROM;
    tween(foot).to(0.15, { opacity: 255 }).start();
  });
}

/**
 * Window for the first cannon of its kind. The diamonds for it are already owed to the player, even if the game is
 * closed now; `pay` grants them. `from` is the kind that was merged.
 */
export const getNewPao: WindowKind<[id: number, reward: Gain & { kind: 'diamond' }, pay: () => void, from?: number]> = {
  battlePageOnly: true,
  fullScreen: true,
  bundles: ['shared'],
  make(id, reward, pay, from) {
    const node = new GameWindow();
    const layout = newCannonLayout();
    const { parts } = layout;
    const { skillNode, tianfuN, foot, btn } = parts;
    node.add(layout.node);
    showSkill(parts, id);
    for (const part of [parts.nameLb, parts.skillBgNode, parts.tianfuBg]) keepClear(part);
    for (const card of [skillNode, tianfuN]) {
      card.scale = 0;
      card.opacity = 0;
    }
    foot.active = false;
    foot.opacity = 0;
    parts.numLb.text = `+${reward.num}`;

    const showNewCannon = () => {
      showCannon(parts, id);
      GameAudio?.playEff('shengxing');
    };
    // If several new cannons are waiting, only the last one plays the merge animation.
    if (from && !Main.isHavePop('getNewPao')) {
      // Load the large picture of the new cannon while the animation is running.
      void resManager.bundle(`portrait-${id}`);
      showCannon(parts, from);
      parts.partner.show(kindLook(from));
      playMerge(parts, showNewCannon, () => revealCards(parts));
    } else {
      showNewCannon();
      parts.light.celebrate();
      after(0.5, () => revealCards(parts));
    }

    parts.allBtn.tapped = () => {
      const others = Main.waiting('getNewPao');
      Main.removeFromQueue('getNewPao');
      for (const payOne of [pay, ...others.map(([, , payOther]) => payOther)]) payOne();
      const rewards = mergeGains([reward, ...others.map(([, other]) => other)]);
      game.getGiftAct(rewards, { from: parts.allBtn.toWorld() });
      node.close();
    };
    btn.tapped = () => {
      pay();
      game.getGiftAct([reward], { from: btn.toWorld() });
      // Open the next new cannon at once, without showing the battle page in between.
      node.close(() => {
        if (Main.isHavePop('getNewPao')) Main.showPop();
      });
    };
    return node;
  },
};
