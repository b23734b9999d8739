import { isOpen } from '../../core/features.ts';
import { type Gain, grant } from '../../core/gains.ts';
import { addQuestNum } from '../../core/quests.ts';
import { tip } from '../../core/tip.ts';
import { hasVipFeature } from '../../core/vip.ts';
import { after, TICKS_PER_SECOND } from '../../engine/clock.ts';
import { Component } from '../../engine/component.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { boxsMap, GameAudio, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { lookOf, nameInSentence } from '../../ui/gainLook.ts';
import { pauseOf } from '../auto/pauses.ts';
import type { BattlePage } from '../battlePage.ts';
import { ufoPrize } from './ufoPrize.ts';
import { ufoGain, ufoText } from './ufoRules.ts';
import { UfoCountdown, UfoView } from './ufoView.ts';

const FLIGHT_TIME = 5;
/** The player is warned this many seconds before a UFO comes. */
const WARNING_TIME = 5;
/** Distance between the lower edge of the field and the centre of its frame. */
const RIM = 10;

/** Lets a UFO cross the field every few minutes. Players who tap it in time get its reward. */
export class Ufo extends Component {
  readonly #page: BattlePage;
  readonly #countdown = new UfoCountdown();
  /** Ticks since the last UFO came. */
  #time = 0;
  #view: UfoView | undefined;

  constructor(page: BattlePage) {
    super();
    this.#page = page;
    page.sideNode.add(this.#countdown);
  }

  protected override update(): void {
    const { todyUfo } = PlayerInfo.userData;
    const due = Global.ufoTime * TICKS_PER_SECOND;
    const open = isOpen('ufo');
    this.#countdown.active = open && !pauseOf('ufoCountdown');
    this.#countdown.y = -this.#fieldHeight / 2 - RIM;
    if (!open) {
      // The first UFO comes a second after the feature is unlocked.
      this.#time = due - TICKS_PER_SECOND;
    } else if (todyUfo > 0 && this.#time >= due && !this.#view && !pauseOf('ufo')) {
      this.#time = 0;
      if (Global.yk1) this.#catchAutomatically();
      else this.#fly();
    } else {
      if (this.#time % TICKS_PER_SECOND === 0) this.#showTime();
      this.#time++;
      const warns = todyUfo > 0 && this.#time === due - WARNING_TIME * TICKS_PER_SECOND;
      if (warns && !pauseOf('ufoCountdown')) tip('注意，UFO将在5秒后到达', { timeScale: 2 });
    }
  }

  #showTime(): void {
    const seconds = Math.floor(Global.ufoTime - this.#time / TICKS_PER_SECOND);
    this.#countdown.text = ufoText(PlayerInfo.userData.todyUfo, Math.max(0, seconds));
  }

  /** Height of the field on the page. */
  get #fieldHeight(): number {
    return boxsMap.node.height * boxsMap.node.scale;
  }

  /** Returns a random vertical position within the field. */
  #randomHeight(view: UfoView): number {
    return this.#page.mapBgNode.y + (Math.random() - 0.5) * (this.#fieldHeight - view.height);
  }

  #fly(): void {
    game.leftWindowIn('noMusic');
    const view = this.#page.flyNode.add(new UfoView());
    this.#view = view;
    const side = Math.random() < 0.5 ? -1 : 1;
    const edge = (side * (Main.node.width + Global.widthOffset + view.width)) / 2;
    view.place(edge, this.#randomHeight(view));
    GameAudio?.playEff('ufo');
    view.tapped = () => this.#catch(view);
    tween(view)
      .to(FLIGHT_TIME, { x: -edge, y: this.#randomHeight(view) })
      .call(() => this.#leave(view))
      .start();
  }

  #leave(view: UfoView): void {
    view.destroy();
    this.#view = undefined;
  }

  #catch(view: UfoView): void {
    view.touch = undefined;
    GameAudio?.playEff('compose');
    stopTweens(view);
    const ring = this.#page.flyNode.add(new Sprite('fx/ring'));
    ring.place(view.x, view.y);
    tween(ring)
      .to(0.3, { scale: 2.4, opacity: 0 }, 'quadOut')
      .call(() => ring.destroy())
      .start();
    tween(view)
      .to(0.15, { scale: 0 }, 'quadIn')
      .call(() => {
        this.#leave(view);
        game.leftWindowIn('noMusic');
        Main.doGiftItem([this.#countCatch()], ufoPrize());
        if (hasVipFeature('doubleUfo')) tip('VIP特权生效，双倍奖励');
      })
      .start();
  }

  /** Catches a UFO automatically. The super month card includes this. */
  #catchAutomatically(): void {
    const gain = this.#countCatch();
    grant([gain]);
    game.getGiftAct([gain], { from: { x: 0, y: -100 } });
    tip(`月卡自动抓飞碟，获得${nameInSentence(gain)}${lookOf(gain).count}`, { timeScale: 2 });
  }

  /** Counts a caught UFO and returns its reward. */
  #countCatch(): Gain {
    const { userData } = PlayerInfo;
    userData.todyUfo--;
    addQuestNum('ufo');
    PlayerInfo.saveUserData('userData');
    this.#showTime();
    if (userData.todyUfo <= 0) after(2, () => tip('今天的UFO已经抓完了', { timeScale: 1.5 }));
    return ufoGain();
  }
}
