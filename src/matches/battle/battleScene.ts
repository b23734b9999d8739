import { resManager } from '../../core/resManager.ts';
import { CANNON } from '../../data/matches.ts';
import { frameOf } from '../../engine/atlas.ts';
import type { Sprite } from '../../engine/sprite.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';
import { TIME_FORMAT } from '../../ui/countdown.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { Cell } from '../core/cell.ts';
import { SECOND } from '../core/constants.ts';
import type { Entry } from '../core/entry.ts';
import type { Hit, MatchEvents } from '../core/events.ts';
import type { Input, PlayerNumber } from '../core/frame.ts';
import type { Match } from '../core/match.ts';
import type { Monster } from '../core/monster.ts';
import type { Side } from '../core/side.ts';
import { arrangeBattle, battleLayout } from './battleLayout.ts';
import { Controls } from './controls.ts';
import { showMessage } from './messages.ts';
import { SideView } from './sideView.ts';
import { SpoilFlights } from './spoilFlights.ts';

/** Minimum number of frames between two messages about the opponent's bonus. */
const BONUS_PAUSE = 1800;

/** Seconds left from which the clock is red and ticks. */
const HURRY_FROM = 10;
const RED = 0xff6a5a;

/** Shows the player's sky skin, if its picture has been loaded. */
function showSky(ground: Sprite, { pf: { bg } }: Entry): void {
  const sky = `page/sky-${bg}`;
  if (bg > 0 && frameOf(sky)) ground.picture = sky;
}

const hasSkins = ({ pf }: Entry): boolean => Object.values(pf).some((skin) => skin > 0);

/** Displays a match and plays its sounds, both live and in a replay. */
export class BattleScene implements MatchEvents {
  readonly parts;
  readonly window: FullScreenWindow;
  #match!: Match;
  #me!: PlayerNumber;
  #controls!: Controls;
  /** Player 1 first. */
  #views!: readonly [SideView, SideView];
  readonly #spoils = new SpoilFlights();
  /** Seconds shown on the clock. */
  #secondsLeft = -1;
  #hasEnded = false;
  #bonusShownAt = -BONUS_PAUSE;

  constructor() {
    const { node, parts } = battleLayout();
    this.parts = parts;
    this.window = new FullScreenWindow(node, (space) => arrangeBattle(parts, space));
  }

  /** Starts to display a match. `send` receives the player's inputs; without it, the match can only be watched. */
  show(match: Match, me: PlayerNumber, send?: (input: Input) => void): void {
    const { parts } = this;
    this.#match = match;
    this.#me = me;
    parts.flights.add(this.#spoils);
    const names = me === 1 ? (['me', 'other'] as const) : (['other', 'me'] as const);
    const [one, two] = match.sides;
    this.#views = [new SideView(parts, names[0], one), new SideView(parts, names[1], two)];
    this.#controls = new Controls(parts, match, me, [this.#views[0].field, this.#views[1].field], send);
    for (const { side } of this.#views) {
      parts[side.player === me ? 'meWho' : 'otherWho'].show(side.entry);
    }
    if (match.sides.some(({ entry }) => hasSkins(entry))) void this.#loadSkins();
    this.#partClouds();
    GameAudio?.playPvPMusic();
    this.window.onClosed(() => GameAudio?.playMainMusic());
  }

  async #loadSkins(): Promise<void> {
    await resManager.bundle('skins');
    const { parts, window } = this;
    if (window.destroyed) return;
    for (const { side } of this.#views) {
      showSky(side.player === this.#me ? parts.meGround : parts.otherGround, side.entry);
    }
  }

  /** Plays the opening animation. */
  #partClouds(): void {
    const { cloudNode } = this.parts;
    cloudNode.active = true;
    for (const cloud of cloudNode.children) {
      cloud.angle = 16 * Math.random() - 8;
      tween(cloud)
        .wait(0.2 + 0.15 * Math.random())
        .to(1, { x: Math.sign(cloud.x) * 1000 }, 'sineIn')
        .start();
    }
    tween(cloudNode).wait(1.4).set({ active: false }).start();
  }

  /** Called once per tick, after the match was stepped. */
  tick(): void {
    const { time, record } = this.#match;
    for (const view of this.#views) view.tick();
    this.#controls.tick();
    this.#spoils.update();
    if (this.#match.loser) this.showDefeat(this.#match.loser);
    const left = Math.max(0, record.gameTimeLimit - Math.floor(time / SECOND));
    if (left === this.#secondsLeft) return;
    this.#secondsLeft = left;
    this.parts.timeLb.text = TIME_FORMAT.short(left);
    if (left > HURRY_FROM || this.#hasEnded) return;
    this.parts.timeLb.tint = RED;
    if (left > 0) GameAudio?.playEff('pvp_daojishi');
  }

  /** Shows that the loser's palace collapses, and disables the controls. */
  showDefeat(loser: PlayerNumber): void {
    if (this.#hasEnded) return;
    this.#hasEnded = true;
    this.#controls.stop();
    const view = this.#views[loser - 1];
    view.showPalaceHit();
    view.field.showDefeat();
  }

  viewOf(side: Side): SideView {
    return this.#views[side.player - 1];
  }

  #isMine(side: Side): boolean {
    return side.player === this.#me;
  }

  /** Shows what a cannon does. */
  showDetails(cell: Cell): void {
    this.#controls.cannonTapped(cell);
  }

  /* MatchEvents */

  started(): void {
    showMessage('5秒后开始出怪', 3);
  }

  monstersStronger(): void {
    showMessage('30秒过去了，怪物变强了！', 2);
  }

  /** Does nothing: the code that steps the match checks `match.loser`. */
  ended(): void {}

  skillUsed(side: Side, skill: number, value: number): void {
    this.#controls.skillUsed(side, skill, value);
  }

  skillSilenced(side: Side): void {
    this.#controls.skillSilenced(side);
  }

  techUpgraded(side: Side, tech: number, linked: boolean): void {
    this.#controls.techUpgraded(side, tech, linked);
  }

  cannonBought(side: Side, what: 'add' | 'change', cell: Cell): void {
    this.#controls.cannonBought(side, what, cell);
  }

  emptyFieldPaid(side: Side, silver: number): void {
    const mine = this.#isMine(side);
    const since = this.#match.time - this.#bonusShownAt;
    // A strong opponent earns this all the time: don't repeat the message too often.
    if (!mine && since >= 0 && since < BONUS_PAUSE) return;
    if (!mine) this.#bonusShownAt = this.#match.time;
    showMessage(`${mine ? '我方' : '对方'}进入超神时刻，获得银币${silver}`);
    if (mine) GameAudio?.playEff('buy');
  }

  guardPaid(side: Side, silver: number): void {
    if (silver > 0 && this.#isMine(side)) showMessage(`守城生效，获得${silver}银币`);
  }

  silverEarned(side: Side, silver: number, x: number, y: number): void {
    const view = this.viewOf(side);
    this.#spoils.launchSilver(view.toScreen(x, y), view.scale, view.stats.silverTarget, silver, view.silverArrived);
  }

  monstersSent(side: Side, x: number, y: number, count: number): void {
    const picture = this.#isMine(side) ? 'match/stock-own' : 'match/stock-other';
    this.#spoils.launchMonsters(
      picture,
      this.viewOf(side).toScreen(x, y),
      this.viewOf(side.other).stats.stockTarget,
      count,
    );
  }

  palaceHit(side: Side): void {
    this.viewOf(side).showPalaceHit();
  }

  cannonFired(cell: Cell): void {
    const { side, id, type } = cell.cannon!;
    this.viewOf(side).field.showShot(cell);
    if (!this.#isMine(side)) return;
    GameAudio?.playEff(id === CANNON.lightning ? 'bulletLighting' : type === 1 ? 'cannonPao' : 'magicPao');
  }

  monsterHit(monster: Monster, hit: Hit): void {
    this.viewOf(monster.side).showHit(monster, hit);
  }

  monsterDied(monster: Monster): void {
    this.viewOf(monster.side).field.showDeath(monster);
  }

  cannonPlaced(side: Side): void {
    if (this.#isMine(side)) GameAudio?.playEff('movePut');
  }

  cannonStrengthened(cell: Cell): void {
    this.viewOf(cell.cannon!.side).field.flash(cell);
    GameAudio?.playEff('shengxing');
  }

  /** Players only see details that they have asked for themselves. */
  cannonTapped(cell: Cell): void {
    if (this.#isMine(cell.cannon!.side)) this.showDetails(cell);
  }
}
