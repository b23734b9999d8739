import type { WindowKind } from '../contracts/windows.ts';
import { random } from '../core/chance.ts';
import { now } from '../core/now.ts';
import { tip } from '../core/tip.ts';
import { UNLOCK } from '../data/board.ts';
import { PAGE } from '../data/pages.ts';
import { bottom, Global, game, Main, PlayerInfo } from '../singletons.ts';
import { defeatTipLayout } from './defeatTipLayout.ts';

interface Remedy {
  go(): void;
  /** Opens at this shown stage; until then the button says so. */
  from?: number;
  name?: string;
}

const toResearch = () => bottom.btnEvent(undefined, PAGE.research);

const REMEDIES: Readonly<Record<keyof ReturnType<typeof defeatTipLayout>['parts']['ways'], Remedy>> = {
  research: { go: toResearch },
  store: { go: () => bottom.btnEvent(undefined, PAGE.store) },
  map: { go: () => game.editMap(), from: UNLOCK.editing, name: '阵型编辑' },
  technology: { go: toResearch },
  stone: { go: () => Main.open('stoneNode'), from: UNLOCK.runes, name: '符文系统' },
  doubleDamage: { go: () => Main.open('doubleDamageNode'), from: UNLOCK.doubleDamage, name: '双倍攻击' },
};

const DAY = 86_400_000;

/** The store has a pack for those who lose for the first time, for a day. */
function offerPack(): void {
  const { userData } = PlayerInfo;
  if (!userData.firstDie) return;
  if (!Global.cantPay) userData.losebuyTime ??= now() + DAY;
  delete userData.firstDie;
  PlayerInfo.saveUserData('userData');
}

/** Where double damage runs already, cannons don't come too often. */
const helpComes = (): boolean =>
  !Global.payGame && random() < 0.5 && !(game.doubleDamage && PlayerInfo.userData.helpFullTime > 0);

/** After a defeat: ways to grow stronger. Whoever takes none of them may get help. */
export const dieTip: WindowKind = {
  bundles: ['shared'],
  waits: true,
  single: true,
  make() {
    offerPack();
    const { node, parts } = defeatTipLayout(game.doubleDamage);
    let chosen = false;
    for (const [way, { go, from = 0, name }] of Object.entries(REMEDIES)) {
      parts.ways[way as keyof typeof REMEDIES].tapped = () => {
        if (PlayerInfo.userData.bestStage + 1 < from) return tip(`${name}在${from}关解锁`);
        chosen = true;
        node.close(go);
      };
    }
    parts.todayNoTip.changed = () => {
      PlayerInfo.userData.dieTipClosed = now();
      PlayerInfo.saveUserData('userData');
      node.close();
    };
    node.onClosed(() => {
      if (!chosen && helpComes()) Main.open('getHelpfullGift');
    });
    return node;
  },
};
