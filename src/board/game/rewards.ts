import type { RewardAmount, RewardKind } from '../../contracts/board.ts';
import type { BigNum } from '../../core/records.ts';
import { REWARD_FLIGHTS } from '../../data/board.ts';
import { PAGE } from '../../data/pages.ts';
import type { Node, Point } from '../../engine/node.ts';
import { host } from '../../host/index.ts';
import { bottom, GameAudio, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { Dues } from './dues.ts';
import { FlyIns, type Target, WAYS, within } from './flyIns.ts';
import { amountText, grant, picturesFor } from './grants.ts';

type TargetName = (typeof REWARD_FLIGHTS)[RewardKind]['to'];

const PICTURES: Readonly<Partial<Record<RewardKind, string>>> = {
  0: 'icon/gold',
  1: 'icon/diamond',
  2: 'icon/gem',
  3: 'icon/fragment',
};
const FESTIVAL_GIFT = 'item/1030';

function pictureOf(kind: RewardKind, amount: RewardAmount): string {
  const item = REWARD_FLIGHTS[kind].item ?? (amount as { id: number }).id;
  return PICTURES[kind] ?? `item/${item}`;
}

/** Everything the player gains flies to where it is kept, and counts once it has landed. */
export class Rewards {
  readonly #flyNode: Node;
  readonly #targets: Readonly<Record<TargetName, Target>>;
  readonly #flyIns = new FlyIns();
  readonly #dues = new Dues();

  constructor(flyNode: Node, targets: Readonly<Record<TargetName, Target>>) {
    this.#flyNode = flyNode;
    this.#targets = targets;
    host.lifecycle.onHide(() => {
      if (this.#dues.payAll()) PlayerInfo.saveUserData('userData');
    });
  }

  /** The amount rises towards its counter from below. */
  #tell(amount: RewardAmount, target: Target): void {
    const { x, y } = target.place();
    game.showHitTip(amountText(amount), { x: x + within(20, 50), y: y - within(96, 104) }, 0xffe682, false, true);
  }

  addMoney(amount: BigNum, from: Point): void {
    const pay = this.#dues.owe(() => Global.moneyChange(amount, true));
    const target = this.#targets.coin;
    this.#flyIns.start(this.#flyNode, {
      picture: 'icon/gold',
      count: 5,
      from,
      target,
      way: WAYS.killGold,
      hidden: game.paoChanging,
      landed: () => {
        if (bottom.nowPage === PAGE.battle) GameAudio?.playEff('coin');
        pay();
        game.setMoney();
        this.#tell(amount, target);
        game.updateOtherPageMoney();
      },
    });
  }

  /** It lies in the bag already. */
  dropGift(from: Point): void {
    const flight = { picture: FESTIVAL_GIFT, count: 1, from, target: this.#targets.bag, landed() {} };
    this.#flyIns.start(this.#flyNode, { ...flight, way: WAYS.drop, hidden: game.paoChanging });
  }

  addGiftMoney(
    kind: RewardKind,
    amount: RewardAmount,
    from: Point = { x: 0, y: -250 },
    granted = false,
    reason?: string,
  ): void {
    const { to, tells } = REWARD_FLIGHTS[kind];
    const target = this.#targets[to];
    let taken = true;
    const pay = granted
      ? () => {}
      : this.#dues.owe(() => {
          taken = grant(kind, amount, reason);
        });
    GameAudio?.playEff('coin');
    this.#flyIns.start(Main.node, {
      picture: pictureOf(kind, amount),
      count: picturesFor(amount),
      from,
      target,
      way: WAYS.reward,
      landed: () => {
        pay();
        if (!granted) PlayerInfo.saveUserData('userData');
        game.setMoney();
        if (tells === 'always' || (tells === 'taken' && taken)) this.#tell(amount, target);
        game.updateOtherPageMoney();
      },
    });
  }
}
