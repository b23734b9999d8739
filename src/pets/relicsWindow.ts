import { held } from '../core/bag.ts';
import { isOpen } from '../core/features.ts';
import { getShenqiAttr } from '../core/growth.ts';
import { tip } from '../core/tip.ts';
import { ITEM } from '../data/itemIds.ts';
import { relics } from '../data/relics.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { GameAudio, Main } from '../singletons.ts';
import { FullScreenWindow } from '../ui/fullScreenWindow.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { onHold } from '../ui/hold.ts';
import { MergeLights } from '../ui/mergeLights.ts';
import { onTap } from '../ui/tap.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { relicLevel } from './petRules.ts';
import {
  isUnlocked,
  lastUnlocked,
  MAX_LEVEL,
  NOT_ENOUGH_CRYSTALS,
  RELICS,
  relicPrice,
  relicRefusal,
  resetRefusal,
  resetRelics,
  upgradeRelic,
} from './relicRules.ts';
import { arrangeRelics, relicsLayout } from './relicsLayout.ts';

/** Normal scale of the selected relic. */
const RELIC_SCALE = 1.55;

/** Returns the name and the description of a relic. */
function textsOf(relic: number): { title: string; about: string } {
  const { name, desc } = relics[relic - 1];
  if (!isUnlocked(relic)) return { title: `${name}  未解锁`, about: `需要${relics[relic - 2].name}达到50级` };
  const level = relicLevel(relic);
  const about = desc.replace('AA', String(getShenqiAttr(relic, level))).replace('，每级', '，\n每级');
  return { title: `${name}  ${level}级`, about };
}

/** Opens the window with the five relics, which the player upgrades with crystals. */
export function petRelics(): GameWindow | undefined {
  const { node, parts } = relicsLayout();
  const room = new FullScreenWindow(node, (space) => arrangeRelics(parts, space));
  const cells = [parts.relic1, parts.relic2, parts.relic3, parts.relic4, parts.relic5];
  const lights = parts.stageNode.add(new MergeLights());
  let chosen = lastUnlocked();

  function show(): void {
    RELICS.forEach((relic, index) => {
      cells[index].level = relicLevel(relic);
      cells[index].locked = !isUnlocked(relic);
      cells[index].chosen = relic === chosen;
    });
    const { title, about } = textsOf(chosen);
    parts.title.text = title;
    parts.title.colour = relics[chosen - 1].colour;
    parts.about.text = about;
    parts.relic.picture = `relic/${chosen}`;
    parts.relic.look = isUnlocked(chosen) ? 'normal' : 'dark';
    const crystals = held(ITEM.relicCrystal);
    parts.crystals.text = String(crystals);
    parts.cost.active = relicLevel(chosen) < MAX_LEVEL;
    parts.cost.show(crystals, relicPrice(chosen), crystals >= relicPrice(chosen));
  }
  watchRecords(room, () => JSON.stringify([held(ITEM.relicCrystal), RELICS.map(relicLevel)]), show);

  let turning = false;
  /** Plays the upgrade animation. Calls during the animation are ignored, because a held button is faster. */
  function turn(): void {
    if (turning) return;
    turning = true;
    GameAudio?.playEff('researchLvUp');
    lights.flash(parts.relic.x, parts.relic.y);
    tween(parts.relic)
      .to(0.15, { scaleX: 0 }, 'sineIn')
      .to(0.15, { scaleX: RELIC_SCALE }, 'sineOut')
      .call(() => {
        turning = false;
      })
      .start();
  }

  RELICS.forEach((relic, index) => {
    cells[index].tapped = () => {
      chosen = relic;
      show();
      stopTweens(parts.relic);
      turning = false;
      parts.relic.scale = 0.85 * RELIC_SCALE;
      tween(parts.relic).to(0.2, { scale: RELIC_SCALE }, 'backOut').start();
    };
  });

  onHold(parts.lvUp, () => {
    const no = relicRefusal(chosen);
    if (no) {
      tip(no);
      if (no === NOT_ENOUGH_CRYSTALS && isOpen('luckyHouse')) Main.open('zhanbu', 'shenqi');
      return false;
    }
    const sleeper = RELICS.find((relic) => !isUnlocked(relic));
    upgradeRelic(chosen);
    turn();
    tip('升级成功！');
    if (sleeper && isUnlocked(sleeper)) tip(`${relics[sleeper - 1].name}已解锁`, 4);
    // Stop repeating before an upgrade fails, so that holding the button doesn't end with an error message.
    return !relicRefusal(chosen);
  });

  parts.reset.tapped = () => {
    const no = resetRefusal();
    if (no) {
      Main.showFlowTip(no, undefined, -100);
      return;
    }
    Main.open('yesOrNo', {
      title: '提示',
      text: '是否重置所有奇遇技能\n重置后返还所有上古晶石\n需消耗钻石x100',
      yes: '重置',
      onYes() {
        const back = resetRelics();
        if (back.length === 0) {
          tip(resetRefusal() ?? '');
          return;
        }
        GameAudio?.playEff('buy');
        Main.open('getGiftItem', back, {});
        Main.showFlowTip('重置成功！', undefined, -100);
        chosen = lastUnlocked();
        show();
      },
    });
  };
  onTap(parts.close, () => room.close());
  return room;
}
