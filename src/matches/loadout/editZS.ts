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
import { onTap } from '../../ui/tap.ts';
import { POSITIVE } from '../../ui/textColours.ts';
import { watchVideo } from '../../ui/video.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { arrangeEditor, CANNON_SIZE, exclusiveLayout } from './exclusiveLayout.ts';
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

/** Opens the editor for exclusive cannons. Upgrades take effect at once, the selection only when it is saved. */
export function editZS(): GameWindow {
  const { node, parts } = exclusiveLayout();
  const window = new FullScreenWindow(node, (space) => {
    arrangeEditor(parts, space);
    parts.stones.y = parts.closeBtn.y;
  });
  const kinds = exclusiveKinds.map((id) => Main.getAttrById(id)!);
  const inUse = exclusives().map((one) => one.inUse);
  const all = () => exclusives().map(({ level }, index) => ({ level, inUse: inUse[index] }));
  let chosen = 0;

  const showLineUp = () => {
    const lineUp = all().filter((one) => one.inUse);
    parts.total.text = lineUp.length > 0 ? `当前阵容刷出率：${drawRate(lineUp)}%` : '';
    parts.noNowBoxLb.active = lineUp.length === 0;
    const visible = parts.now.items.filter((cell, index) => (cell.active = inUse[index]));
    placeInGrid(visible, 4, 176);
  };
  const showChosen = () => {
    const { level } = all()[chosen];
    const { name, skill } = kinds[chosen];
    parts.cannon.showKind(exclusiveKinds[chosen]);
    parts.name.text = `${name}·${levelText(level)}`;
    parts.rate.text = `刷出率：${drawRate([{ level }])}%`;
    parts.desc.text = `${skillName(Number(skill))}：${skillDesc(Number(skill), false, POSITIVE)}`;
    parts.switchSp.picture = inUse[chosen] ? 'ui/toggle-on' : 'ui/toggle-off';
    parts.switchSp.look = level ? 'normal' : 'grey';
    const cost = costOf(chosen);
    parts.raiseBtn.text = cost ? (level ? '强化' : '合成') : '已满级';
    parts.raiseBtn.colour = cost ? 'green' : 'grey';
    parts.cost.active = cost !== undefined;
    if (!cost) return;
    parts.cost.text = `x${cost.num}`;
    parts.cost.short = !canPay(cost);
  };
  const show = () => {
    parts.stones.text = `x${itemCount(ITEM.exclusiveStone)}`;
    for (const [index, { level, inUse }] of all().entries()) {
      for (const grid of [parts.cells, parts.now]) {
        grid.items[index].show(exclusiveKinds[index], kinds[index].name, levelText(level), level > 0, inUse);
        grid.items[index].chosen = grid === parts.cells && index === chosen;
      }
    }
    showChosen();
    showLineUp();
  };

  for (const grid of [parts.cells, parts.now]) {
    for (const [index, cell] of grid.items.entries()) {
      cell.tapped = () => {
        chosen = index;
        show();
      };
    }
  }
  onTap(parts.switchBtn, () => {
    if (!all()[chosen].level) return tip('请先合成专属炮台');
    inUse[chosen] = !inUse[chosen];
    show();
  });
  parts.raiseBtn.tapped = () => {
    if (!costOf(chosen)) tip('该专属已达到满级');
    else if (!upgradeExclusive(chosen)) tip('专属石不足');
    else {
      GameAudio?.playEff('shengxing');
      parts.lights.flash(0, 0);
      tween(parts.cannon)
        .to(0.1, { scale: 1.2 * CANNON_SIZE }, 'quadOut')
        .to(0.2, { scale: CANNON_SIZE }, 'sineInOut')
        .start();
    }
  };
  parts.foot.second.icon = Global.payGame ? '' : 'icon/video';
  parts.foot.second.tapped = Global.payGame ? openStoneEvent : watchVideoForStone;
  parts.foot.main.tapped = () => {
    saveExclusives(all());
    window.close();
  };
  onTap(parts.closeBtn, () => window.close());
  watchRecords(window, () => PlayerInfo.revision, show);
  return window;
}
