import { SKILL } from '../../data/matchSkills.ts';
import { Node, type Point } from '../../engine/node.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { GameAudio, PlayerInfo } from '../../singletons.ts';
import { FlyingNumbers } from '../../ui/flyingNumbers.ts';
import { HIT_COLOUR, type Hit, type HitKind } from '../core/events.ts';
import type { Monster } from '../core/monster.ts';
import type { Side } from '../core/side.ts';
import type { BattleParts } from './battleLayout.ts';
import { FIELD_WIDTH, MatchField } from './matchField.ts';
import { SideStats } from './sideStats.ts';
import { randomUpTo } from './spoilFlights.ts';

interface HitLook {
  colour: number;
  critColour: number;
  sounds?: readonly [hit: string, critical: string];
}

/** Colours and sounds by kind of hit. Damage over time has the colour of its effect and no sound. */
const HIT_LOOKS: Readonly<Record<Exclude<HitKind, 'overTime'>, HitLook>> = {
  light: { colour: 0xffff00, critColour: 0xff1e14, sounds: ['cannonHit', 'cannonCritHit'] },
  shadow: { colour: 0x00c8ff, critColour: 0x8e00ff, sounds: ['magicHit', 'MagicCritHit'] },
  lightning: { colour: 0xcc8cff, critColour: 0x8e00ff },
  explosion: { colour: 0xcc8cff, critColour: 0xff1e14, sounds: ['cannonHit', 'cannonCritHit'] },
};

/** Share of a monster's hit points from which a hit shakes it. */
const MIN_SHAKE_SHARE = 0.05;

const CLOUD_TIME = { come: 0.3, go: 0.5 };

const SILVER_TINT = 0xe6edff;
/** Ticks between two displayed amounts of silver. */
const GAIN_INTERVAL = 40;

/** One player's half of the screen: the field, the numbers, and the effects on both. */
export class SideView {
  readonly side: Side;
  readonly field: MatchField;
  readonly stats: SideStats;
  readonly #isOwn: boolean;
  readonly #zone: Node;
  readonly #hitGlow: Node;
  readonly #clouds: Node;
  readonly #numbers: FlyingNumbers;
  #isClouded = false;
  #ticks = 0;
  /** Silver that has arrived but isn't displayed yet. */
  #gain = 0;
  #gainShownAt = 0;

  constructor(parts: BattleParts, name: 'me' | 'other', side: Side) {
    this.side = side;
    this.#isOwn = name === 'me';
    this.#zone = parts[`${name}ZC`];
    this.#zone.width = FIELD_WIDTH;
    this.#zone.height = FIELD_WIDTH;
    this.field = parts[`${name}Field`].add(new MatchField(side, parts[`${name}Plate`]));
    this.#hitGlow = parts[`${name}Hurt`];
    this.#clouds = parts[`${name}Clouds`];
    this.stats = new SideStats(parts, name, side);
    const layer = parts.flights.add(new Node('numbers'));
    layer.useRenderGroup();
    this.#numbers = new FlyingNumbers(layer);
  }

  tick(): void {
    this.#ticks++;
    this.field.draw();
    this.#numbers.update();
    this.stats.tick();
    this.#showGain();
    const clouded = this.side.isAffectedBy(SKILL.clouds);
    if (clouded !== this.#isClouded) this.#showClouds(clouded);
  }

  #showClouds(clouded: boolean): void {
    this.#isClouded = clouded;
    const clouds = this.#clouds;
    stopTweens(clouds);
    if (clouded) {
      clouds.active = true;
      clouds.opacity = 0;
      for (const cloud of clouds.children) cloud.angle = randomUpTo(12);
      tween(clouds).to(CLOUD_TIME.come, { opacity: 255 }).start();
    } else tween(clouds).to(CLOUD_TIME.go, { opacity: 0 }).set({ active: false }).start();
  }

  /** Scale at which the field is displayed. */
  get scale(): number {
    return this.#zone.scale;
  }

  /** Converts a position on the field to screen coordinates. */
  toScreen(x: number, y: number): Point {
    return this.field.toWorld({ x, y });
  }

  showHit(monster: Monster, { damage, kind, crit = false, colour, silent }: Hit): void {
    const share = damage / monster.fullHp;
    if (share >= MIN_SHAKE_SHARE && monster.shield === 0) {
      this.field.showHit(monster, Math.min(1, Math.max(0.2, share)));
    }
    const look = kind === 'overTime' ? undefined : HIT_LOOKS[kind];
    const isDeadly = colour === HIT_COLOUR.deadly;
    if (this.#isOwn && !silent && look?.sounds) GameAudio?.playEff(look.sounds[crit || isDeadly ? 1 : 0]);
    if (this.#isClouded || PlayerInfo.gameSet.b_damageHide2) return;
    const position = this.toScreen(monster.x + randomUpTo(10), monster.y + monster.volume + 10);
    const tint = look && crit && !isDeadly ? look.critColour : (colour ?? look?.colour);
    this.#numbers.show(String(Math.floor(damage)), position, {
      colour: tint,
      animation: crit ? 'crit' : 'damage',
      field: this.#zone,
    });
  }

  /** Called when flying silver has arrived. */
  readonly silverArrived = (silver: number): void => {
    if (this.#isOwn) GameAudio?.playEff('coin');
    this.#gain += silver;
  };

  /** Displays silver that arrives in quick succession as one amount. */
  #showGain(): void {
    if (this.#gain === 0 || this.#ticks < this.#gainShownAt + GAIN_INTERVAL) return;
    const { x, y } = this.stats.silverTarget.place();
    const at = this.#isOwn ? { x: x - 24, y: y - 84 } : { x: x + 40, y: y - 6 };
    this.#numbers.show(`+${this.#gain}`, at, { colour: SILVER_TINT, animation: 'gain' });
    this.#gain = 0;
    this.#gainShownAt = this.#ticks;
  }

  /** Shows that a monster has reached the palace. */
  showPalaceHit(): void {
    this.field.shakePalace();
    if (this.#isOwn) GameAudio?.playEff('dieRed');
    stopTweens(this.#hitGlow);
    this.#hitGlow.active = true;
    this.#hitGlow.opacity = 0;
    tween(this.#hitGlow).to(0.7, { opacity: 200 }).to(0.5, { opacity: 0 }).set({ active: false }).start();
  }
}
