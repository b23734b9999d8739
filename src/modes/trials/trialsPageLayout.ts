import { Label } from '../../engine/label.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { custom, group } from '../../engine/tree.ts';
import { matchesHaveServer } from '../../settings.ts';
import { Capsule, TINT } from '../../ui/capsule.ts';
import { currencyCounters, type ScreenArea } from '../../ui/fullScreenWindow.ts';
import { showRedDot } from '../../ui/redDot.ts';
import { Ribbon } from '../../ui/ribbon.ts';
import { COLOUR, onColour } from '../../ui/style.ts';
import { onTap } from '../../ui/tap.ts';

const WIDTH = 702;
const HEIGHT = 226;
/** Tint of locked entries. */
const LOCKED = 0x8a8fb0;

/** Button that opens a side mode: a wide picture with a name, dimmed while it is locked. */
class EntryCard extends Node {
  tapped: () => void = () => {};
  readonly #picture: Sprite;
  readonly #lock = this.add(new Sprite('ui/lock'));
  readonly #freeTries = this.add(new Capsule('', { width: 204, height: 44, tint: TINT.green }));
  readonly #requirement = this.add(new Capsule('', { width: 204, height: 44 }));

  constructor(picture: string, name: string, about: string) {
    super();
    this.width = WIDTH;
    this.height = HEIGHT;
    this.#picture = this.add(new Sprite(picture), 0);
    this.add(new Label(name, onColour(50), { align: 'left' })).place(-316, 40);
    this.add(new Label(about, onColour(24, COLOUR.gold), { align: 'left' })).place(-314, -10);
    for (const capsule of [this.#freeTries, this.#requirement]) capsule.place(-212, -58);
    this.#lock.place(300, -58);
    this.#lock.scale = 1.8;
    this.freeTries = '';
    this.requirement = '';
    this.locked = false;
    onTap(this, () => this.tapped(), { pressed: (down) => (this.scale = down ? 0.97 : 1) });
  }

  /** Text about today's free tries; empty to hide it. */
  set freeTries(text: string) {
    this.#freeTries.active = text !== '';
    this.#freeTries.text = text;
  }

  /** Text about what unlocks the entry; empty to hide it. */
  set requirement(text: string) {
    this.#requirement.active = text !== '';
    this.#requirement.text = text;
  }

  set locked(locked: boolean) {
    this.#picture.tint = locked ? LOCKED : 0xffffff;
    this.#lock.active = locked;
  }

  set redDot(shown: boolean) {
    showRedDot(this, shown, WIDTH / 2 - 12, HEIGHT / 2 - 12);
  }
}

/** The trials page, 历练, with buttons for the runes and the side modes. */
export const trialsLayout = () =>
  group(
    'lilianNode',
    {},
    // Origin: centre of the screen's upper edge, below the safe-area inset.
    group('topUiNode', {}, ...currencyCounters('moneyLb', 'diamondLb'), custom('', new Ribbon('历练'), { y: -122 })),
    group(
      'entries',
      {},
      custom('runes', new EntryCard('mode/entry-runes', '符文', '镶嵌符文，强化所有炮台')),
      custom(
        'pvp',
        new EntryCard('mode/entry-pvp', '对战', matchesHaveServer() ? '与其他玩家一决高下' : '布阵、斗技，一决高下'),
      ),
      custom('slt', new EntryCard('mode/entry-tower', '试练塔', '60秒内击败所有怪物')),
      custom('xuanshang', new EntryCard('mode/entry-bounty', '悬赏令', '接受悬赏，到时领取奖励')),
      custom('mowang', new EntryCard('mode/entry-demon', '魔王挑战', '击败魔王，赢取深海之心')),
    ),
  );

/** Height of the title and of the navigation bar. */
const TITLE_HEIGHT = 164;
const NAVIGATION_HEIGHT = 116;

const GAP = { min: 14, max: 40 };

/** Distributes the cards with equal gaps. On low screens they are scaled down. */
export function arrangeTrials({ topUiNode, entries }: TrialsParts, { height, top, bottom }: ScreenArea): void {
  topUiNode.y = height / 2 - top;
  const freeHeight = height - top - bottom - TITLE_HEIGHT - NAVIGATION_HEIGHT;
  entries.y = NAVIGATION_HEIGHT + bottom - height / 2 + freeHeight / 2;
  const cards = entries.children;
  const gap = Math.min(GAP.max, Math.max(GAP.min, (freeHeight - cards.length * HEIGHT) / (cards.length + 1)));
  entries.scale = Math.min(1, freeHeight / (cards.length * (HEIGHT + gap) + gap));
  cards.forEach((card, index) => {
    card.y = ((cards.length - 1) / 2 - index) * (HEIGHT + gap);
  });
}

export type TrialsParts = ReturnType<typeof trialsLayout>['parts'];
