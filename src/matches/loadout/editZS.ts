import { itemCount } from '../../core/bag.ts';
import { canPay } from '../../core/costs.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { exclusiveKinds } from '../../data/matches.ts';
import { skillDesc, skillName } from '../../data/skillTexts.ts';
import { placeInGrid } from '../../engine/grid.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio, Global, Main, PlayerInfo } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { COLOUR } from '../../ui/style.ts';
import { onTap } from '../../ui/tap.ts';
import { watchVideo } from '../../ui/video.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import type { Exclusive } from '../play/myEntry.ts';
import { arrangeEditor, CANNON_SIZE, type ExclusiveParts, exclusiveLayout } from './exclusiveLayout.ts';
import {
  costOf,
  drawRate,
  exclusives,
  isStoneEventRunning,
  levelText,
  saveExclusives,
  takeVideoStone,
  upgradeExclusive,
  videosLeft,
} from './exclusives.ts';

function watchVideoForStone(): void {
  if (videosLeft() > 0) {
    const give = () => {
      const gains = takeVideoStone();
      if (gains.length > 0) Main.open('getGiftItem', gains, { note: `今日还可获取${videosLeft()}次` });
    };
    watchVideo(give, { place: 'zhuanshushi' });
  } else tip('今日获取次数已达上限');
}

function openStoneEvent(): void {
  if (isStoneEventRunning()) Main.open('pvpZS');
  else tip('新一轮活动还未开始');
}

/** Plays the effects for a cannon that was won or upgraded. */
function celebrate({ lights, cannon }: ExclusiveParts): void {
  GameAudio?.playEff('shengxing');
  lights.flash(0, 0);
  tween(cannon)
    .to(0.1, { scale: 1.2 * CANNON_SIZE }, 'quadOut')
    .to(0.2, { scale: CANNON_SIZE }, 'sineInOut')
    .start();
}

/** The editor for exclusive cannons. */
class ExclusiveEditor {
  readonly window: FullScreenWindow;
  readonly #parts: ExclusiveParts;
  readonly #kinds = exclusiveKinds.map((id) => Main.getAttrById(id)!);
  /** Whether the player has selected each cannon. Not saved yet, unlike the levels. */
  readonly #inUse = exclusives().map((one) => one.inUse);
  /** Index of the chosen cannon. */
  #chosen = 0;

  constructor() {
    const { node, parts } = exclusiveLayout();
    this.#parts = parts;
    this.window = new FullScreenWindow(node, (space) => {
      arrangeEditor(parts, space);
      parts.stones.y = parts.closeBtn.y;
    });
    this.#connectButtons();
    watchRecords(
      this.window,
      () => PlayerInfo.revision,
      () => this.#show(),
    );
  }

  #connectButtons(): void {
    const { cells, now, switchBtn, raiseBtn, foot, closeBtn } = this.#parts;
    for (const grid of [cells, now]) {
      for (const [index, cell] of grid.items.entries()) cell.tapped = () => this.#choose(index);
    }
    onTap(switchBtn, () => this.#toggleUse());
    raiseBtn.tapped = () => this.#upgrade();
    foot.second.icon = Global.payGame ? '' : 'icon/video';
    foot.second.tapped = Global.payGame ? openStoneEvent : watchVideoForStone;
    foot.main.tapped = () => {
      saveExclusives(this.#all);
      this.window.close();
    };
    onTap(closeBtn, () => this.window.close());
  }

  /** All cannons with their current levels and the player's unsaved selection. */
  get #all(): Exclusive[] {
    return exclusives().map(({ level }, index) => ({ level, inUse: this.#inUse[index] }));
  }

  /* Player actions */

  #choose(index: number): void {
    this.#chosen = index;
    this.#show();
  }

  #toggleUse(): void {
    if (!this.#all[this.#chosen].level) {
      tip('请先合成专属炮台');
      return;
    }
    this.#inUse[this.#chosen] = !this.#inUse[this.#chosen];
    this.#show();
  }

  #upgrade(): void {
    if (!costOf(this.#chosen)) tip('该专属已达到满级');
    else if (!upgradeExclusive(this.#chosen)) tip('专属石不足');
    else celebrate(this.#parts);
  }

  /* Display */

  #show(): void {
    this.#parts.stones.text = `x${itemCount(ITEM.exclusiveStone)}`;
    this.#showCells();
    this.#showChosen();
    this.#showPrice();
    this.#showLineUp();
  }

  #showCells(): void {
    const { cells, now } = this.#parts;
    for (const [index, exclusive] of this.#all.entries()) {
      for (const grid of [cells, now]) {
        const cell = grid.items[index];
        cell.show(exclusiveKinds[index], this.#kinds[index].name, exclusive);
        cell.chosen = grid === cells && index === this.#chosen;
      }
    }
  }

  #showChosen(): void {
    const { cannon, name, rate, desc, switchSp } = this.#parts;
    const { level, inUse } = this.#all[this.#chosen];
    const kind = this.#kinds[this.#chosen];
    const skill = Number(kind.skill);
    cannon.showKind(exclusiveKinds[this.#chosen]);
    name.text = `${kind.name}·${levelText(level)}`;
    rate.text = `刷出率：${drawRate([{ level }])}%`;
    desc.text = `${skillName(skill)}：${skillDesc(skill, false, COLOUR.positive)}`;
    switchSp.picture = inUse ? 'ui/toggle-on' : 'ui/toggle-off';
    switchSp.look = level ? 'normal' : 'grey';
  }

  /** Shows what the next level of the chosen cannon costs. */
  #showPrice(): void {
    const { raiseBtn, cost: price } = this.#parts;
    const { level } = this.#all[this.#chosen];
    const cost = costOf(this.#chosen);
    raiseBtn.text = cost ? (level ? '强化' : '合成') : '已满级';
    raiseBtn.colour = cost ? 'green' : 'grey';
    price.active = cost !== undefined;
    if (!cost) return;
    price.text = `x${cost.num}`;
    price.unaffordable = !canPay(cost);
  }

  /** Shows the selected cannons and the chance to get one of them in a match. */
  #showLineUp(): void {
    const { total, noNowBoxLb, now } = this.#parts;
    const lineUp = this.#all.filter((one) => one.inUse);
    total.text = lineUp.length > 0 ? `当前阵容刷出率：${drawRate(lineUp)}%` : '';
    noNowBoxLb.active = lineUp.length === 0;
    for (const [index, cell] of now.items.entries()) cell.active = this.#inUse[index];
    const visible = now.items.filter(({ active }) => active);
    placeInGrid(visible, 4, 176);
  }
}

/** Opens the editor for exclusive cannons. Upgrades take effect at once, the selection only when it is saved. */
export const editZS = (): GameWindow => new ExclusiveEditor().window;
