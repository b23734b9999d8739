import { held } from '../../core/bag.ts';
import { checkConnect } from '../../core/connection.ts';
import { canPay } from '../../core/costs.ts';
import type { Gain } from '../../core/gains.ts';
import { hideAct, showAct } from '../../core/popupActs.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { itemConfig } from '../../data/items.ts';
import { DIAMOND_POOL, type WheelSector, wheel } from '../../data/wheel.ts';
import type { Node } from '../../engine/node.ts';
import { GameAudio, Main, PlayerInfo } from '../../singletons.ts';
import { PAIR_X } from '../../ui/button.ts';
import { follow } from '../../ui/follow.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { TextView } from '../../ui/textView.ts';
import { smallWheel, type WheelParts, wheelLayout } from './wheelLayout.ts';
import { Wheel } from './wheelMotion.ts';
import { costOf, type Spun, spin, type Times } from './wheelRules.ts';

const NAMES: Partial<Record<Gain['kind'], string>> = { diamond: '钻石', gem: '水晶', tower: '塔楼', gold: '金币' };

function nameOf({ name, gain }: WheelSector): string {
  const thing = gain.kind === 'item' ? itemConfig[gain.id].name : NAMES[gain.kind];
  return name ?? `${thing}x${lookOf(gain).count}`;
}

/** A share of the pool says how much it is. */
const fullNameOf = (sector: WheelSector): string =>
  sector.name && sector.gain.kind === 'diamond' ? `${sector.name}（${sector.gain.num}钻石）` : nameOf(sector);

const pictureOf = ({ gain }: WheelSector): string => lookOf(gain).picture ?? 'talou/base/1';

function showPrices({ oneBtnPrice, tenBtnPrice, tickets, diamonds }: WheelParts): void {
  for (const [price, times] of [
    [oneBtnPrice, 1],
    [tenBtnPrice, 10],
  ] as const) {
    const cost = costOf(times);
    const inTickets = cost.kind === 'item';
    price.icon = inTickets ? `item/${cost.id}` : 'icon/diamond';
    price.text = inTickets ? `x${times}` : String(cost.num);
    price.short = !canPay(cost);
  }
  const left = held(ITEM.wheelTicket);
  tickets.active = left > 0;
  tickets.text = `剩余${left}张`;
  diamonds.x = left > 0 ? PAIR_X : 0;
}

/** Stands free over the dimmed page. */
class WheelWindow extends GameWindow {
  readonly #bg: Node;

  constructor({ node, parts }: ReturnType<typeof wheelLayout>) {
    super();
    this.add(node);
    this.#bg = parts.bg;
  }

  protected override enter(done: () => void): void {
    showAct(this.#bg, done);
  }

  protected override leave(done: () => void): void {
    hideAct(this.#bg, done);
  }
}

/** 狂欢转盘: ten sectors, turned for tickets or diamonds. */
export function zhuanpan(): GameWindow {
  const layout = wheelLayout();
  const { parts } = layout;
  const { plate, purses, oneBtn, tenBtn } = parts;
  const node = new WheelWindow(layout);
  const motion = new Wheel(parts);

  const rest = (still: boolean) => {
    node.busy = !still;
    oneBtn.enabled = still;
    tenBtn.enabled = still;
    // What has been won is in the purse already: it would tell.
    purses.active = still;
  };
  const list = ({ gains }: Spun) => {
    rest(true);
    Main.open('getGiftItem', gains, {
      prize: smallWheel(),
      closed: () => gains.some(({ kind }) => kind === 'item') && tip('道具已放入背包'),
    });
  };
  const refuse = (text: string) => {
    rest(true);
    GameAudio?.playEff('refused');
    tip(text, 1.5);
  };
  const buy = (times: Times) => {
    if (checkConnect()) return;
    rest(false);
    spin(times, (result) => {
      if (typeof result === 'string') return refuse(result);
      if (times === 1) motion.turnTo(result.sectors[0], () => list(result));
      else list(result);
    });
  };

  parts.poolLb.text = `钻石奖池：${DIAMOND_POOL}`;
  follow(
    node,
    () => PlayerInfo.userData.stage,
    () => {
      for (const [at, sector] of wheel.entries()) plate.prizes[at].show(pictureOf(sector), nameOf(sector));
    },
  );
  follow(
    node,
    () => PlayerInfo.revision,
    () => showPrices(parts),
  );
  oneBtn.tapped = () => buy(1);
  tenBtn.tapped = () => buy(10);
  parts.qBtn.tapped = () => Main.open('zhuanpanOdds');
  onTap(parts.close, () => node.close());
  return node;
}

/** What the wheel shows is what it draws. */
export function zhuanpanOdds(): GameWindow {
  const lines = wheel.map((sector, at) => `${at + 1}、${fullNameOf(sector)}｜概率${sector.chance}%`);
  return new TextView('【概率公示】', [['', `${lines.join('；\n')}。`]], 27);
}
