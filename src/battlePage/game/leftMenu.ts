import type { WindowButton } from '../../contracts/windows.ts';
import { isOpen } from '../../core/features.ts';
import type { FeatureName } from '../../data/features.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { type Tween, tween } from '../../engine/tween.ts';
import { GameAudio, Global, Main, PlayerInfo } from '../../singletons.ts';
import { dimming } from '../../ui/dimming.ts';
import { RoundButton } from '../../ui/roundButton.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { ownsStarCannon } from '../rules/board.ts';

interface Entry {
  icon: string;
  caption: string;
  /** Feature that unlocks the entry. */
  from?: FeatureName;
  /** Only visible for owners of star cannons. */
  stars?: true;
  /** Its red dot isn't repeated on the menu button. */
  quiet?: true;
}

/** Features without their own button on the page. */
const ENTRIES = {
  bag: { icon: 'icon/bag', caption: '背包' },
  lianhua: { icon: 'item/1038', caption: '成就' },
  share: { icon: 'icon/share', caption: '分享', quiet: true },
  changePao: { icon: 'item/1002', caption: '铸造房', stars: true },
  equip: { icon: 'crystal/4101', caption: '装备', stars: true },
  tiaozhan: { icon: 'item/1026', caption: '趣味闯关', from: 'challenge' },
  pet: { icon: 'item/1011', caption: '宠物', from: 'pet' },
  zhanling: { icon: 'item/1037', caption: '战令', from: 'battlePass' },
  zhanbu: { icon: 'item/1027', caption: '幸运屋', from: 'luckyHouse' },
  pvp: { icon: 'icon/sword', caption: '对战', from: 'matches', quiet: true },
} satisfies Record<string, Entry>;

export type MenuEntry = keyof typeof ENTRIES;

const SIZE = 92;
const COLUMNS = 3;
const STEP = { x: 128, y: 132 };
/**
 * Position of the panel's centre from the left edge of the screen, when closed and open, and its width. The left part
 * of the panel is always outside the screen.
 */
const CLOSED_X = -368;
const OPEN_X = 100;
const WIDTH = 680;
/** Lower edge of the panel: just above its button, so that a thumb reaches all entries. */
const LOWER_EDGE = -200;

/** A panel of buttons that slides in from the left edge. */
export class LeftMenu extends Node {
  isOut = false;
  readonly #backdrop = dimming(90);
  readonly #panel = new Sprite('ui/panel', 'leftWindow');
  readonly buttons = {} as Record<MenuEntry, RoundButton>;
  #slide: Tween<Sprite> | undefined;
  #hasStars = false;

  constructor() {
    super('leftMenu');
    this.active = false;
    this.add(this.#backdrop).touch = { end: () => this.slideIn() };
    this.add(this.#panel).width = WIDTH;
    // Taps between the buttons must not close the menu.
    this.#panel.touch = {};
    for (const key of Object.keys(ENTRIES) as MenuEntry[]) {
      const { icon, caption } = ENTRIES[key];
      this.buttons[key] = this.#panel.add(new RoundButton(icon, { caption, size: SIZE }));
      this.buttons[key].name = key;
    }
    watchRecords(
      this,
      () => ownsStarCannon(PlayerInfo.boxData),
      (owns) => {
        this.#hasStars = owns;
        this.arrange();
      },
    );
  }

  /** Shows the unlocked entries and arranges them. */
  arrange(): void {
    const open = (Object.keys(ENTRIES) as MenuEntry[]).filter((key) => {
      const { from, stars }: Entry = ENTRIES[key];
      this.buttons[key].active = (!from || isOpen(from)) && (this.#hasStars || !stars);
      return this.buttons[key].active;
    });
    const rows = Math.ceil(open.length / COLUMNS);
    this.#panel.height = rows * STEP.y + 70;
    this.#panel.y = LOWER_EDGE + this.#panel.height / 2;
    open.forEach((key, index) => {
      const column = index % COLUMNS;
      const row = Math.floor(index / COLUMNS);
      this.buttons[key].place(WIDTH / 2 - 90 - (COLUMNS - 1 - column) * STEP.x, ((rows - 1) / 2 - row) * STEP.y + 14);
    });
  }

  /** Returns whether the red dot of an entry is also shown on the menu button. */
  repeatsRedDot(button: WindowButton): boolean {
    const entry: Entry | undefined = ENTRIES[button as MenuEntry];
    return entry !== undefined && !entry.quiet;
  }

  get #edge(): number {
    return -(Main.node.width + Global.widthOffset) / 2;
  }

  slideOut(sound?: 'noMusic'): void {
    if (this.isOut) return;
    if (!sound) GameAudio?.playEff('btn');
    this.isOut = true;
    // This picture is loaded a moment after the page, so set it here.
    Object.assign(this.buttons.pet, { icon: 'feature/pet', size: SIZE });
    this.#slide?.stop();
    if (!this.active) this.#panel.x = this.#edge + CLOSED_X;
    this.active = true;
    this.#backdrop.active = true;
    this.#slide = tween(this.#panel)
      .to(0.25, { x: this.#edge + OPEN_X + 15 }, 'quadOut')
      .to(0.06, { x: this.#edge + OPEN_X })
      .start();
  }

  slideIn(sound?: 'noMusic'): void {
    if (!this.isOut) return;
    if (!sound) GameAudio?.playEff('btn');
    this.isOut = false;
    this.#slide?.stop();
    this.#backdrop.active = false;
    this.#slide = tween(this.#panel)
      .to(0.3, { x: this.#edge + CLOSED_X }, 'quadIn')
      .call(() => this.close())
      .start();
  }

  /** Closes the menu without an animation. */
  close(): void {
    this.#slide?.stop();
    this.isOut = false;
    this.active = false;
  }
}
