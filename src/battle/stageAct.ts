import type { StageActApi } from '../contracts/battlePage.ts';
import { random } from '../core/chance.ts';
import { diamondChange } from '../core/economy.ts';
import { shownBestStage } from '../core/features.ts';
import { addQuestNum } from '../core/quests.ts';
import { tip } from '../core/tip.ts';
import { FEATURES } from '../data/features.ts';
import { SET } from '../data/itemIds.ts';
import { PAGE } from '../data/pages.ts';
import { Component } from '../engine/component.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { channel } from '../host/channel.ts';
import { bottom, boxsMap, GameAudio, Global, game, Main, monsters, Net, PlayerInfo } from '../singletons.ts';
import type { RoundButton } from '../ui/roundButton.ts';
import type { StageStrip } from './stageStrip.ts';
import { encodeStages, isBossStage, restoreStages } from './stages.ts';
import type { StageTip } from './stageTip.ts';

/** Time in which the strip slides to another stage, in seconds. */
const SLIDE_TIME = 0.45;
/** Diamonds for each new best stage with the miner set of the pet equipment, and the chance for twice as many. */
const MINER_DIAMONDS = 8;
const DOUBLE_CHANCE = 1 / 3;

/** Returns whether a popup that presents a new feature is queued or open. The feature itself waits for it. */
const isUnlockPending = (): boolean => Main.isHavePop('unlock') || game.unlock !== undefined;

/** Gives a gift for the first win over a boss. It is saved with the stage, so closing the game doesn't lose it. */
function giveBossGift(): void {
  PlayerInfo.userData.bossGift = true;
  monsters.delayWave('getBossGift');
  Main.open('getBossGift');
}

function giveMinerDiamonds(): void {
  if (Global.tzSkill !== SET.miner) return;
  const lucky = random() <= DOUBLE_CHANCE;
  const found = lucky ? 2 * MINER_DIAMONDS : MINER_DIAMONDS;
  diamondChange(found);
  tip(`套装${lucky ? '双倍' : ''}触发，获得${found}钻石`, { timeScale: 1.5 });
}

/** Changes the current stage: up after a won wave, down after a lost one, or back to the best one with a button. */
export class StageAct extends Component implements StageActApi {
  readonly #strip: StageStrip;
  readonly #tip: StageTip;
  readonly #goBest: RoundButton;

  constructor(strip: StageStrip, goBest: RoundButton, tip: StageTip) {
    super();
    this.#strip = strip;
    this.#goBest = goBest;
    this.#tip = tip;
  }

  protected override load(): void {
    this.#goBest.tapped = () => this.goBestStage();
    this.setStage();
  }

  setStage(): void {
    const { stage, bestStage } = PlayerInfo.userData;
    this.#strip.bestStage = bestStage;
    this.#strip.position = stage;
    this.#goBest.active = stage < bestStage && !game.paoChanging;
  }

  #slide(done?: () => void): void {
    stopTweens(this.#strip);
    this.#strip.opacity = 255;
    tween(this.#strip)
      .to(SLIDE_TIME, { position: PlayerInfo.userData.stage }, 'quadInOut')
      .call(() => {
        this.setStage();
        done?.();
      })
      .start();
  }

  #save(): void {
    encodeStages(PlayerInfo.userData);
    PlayerInfo.saveUserData('userData');
    Global.postMessage(3, PlayerInfo.userData.stage);
  }

  stageUp(): void {
    const { userData } = PlayerInfo;
    userData.stage++;
    const isBest = userData.bestStage < userData.stage;
    if (isBest) {
      giveMinerDiamonds();
      addQuestNum('stageUpNum', 1);
      userData.bestStage = userData.stage;
      if (isBossStage(userData.bestStage)) giveBossGift();
      Main.checkUnlock();
    }
    // The popup that unlocks the formation editor opens the first larger field itself.
    if (shownBestStage() !== FEATURES.editing.from || !isUnlockPending()) boxsMap.checkIsNextMap();
    this.#save();
    if (isBest && shownBestStage() === 2 && channel.earlySaveCopy) Main.netSaveData(true);
    Net.updatePoint('stageUp', userData.stage + 1);
    Main.aldReport('stageStart', { stage: userData.stage + 1 });
    this.#slide(() => {
      this.#strip.celebrate(isBest);
      if (isBest && bottom.nowPage === PAGE.battle && !game.paoChanging && !Main.covered) GameAudio?.playEff('stageUp');
    });
  }

  stageDown(): void {
    const { userData } = PlayerInfo;
    restoreStages(userData);
    if (userData.stage <= 0) return;
    userData.stage--;
    this.#save();
    this.#slide();
  }

  goBestStage(): void {
    if (game.editing || game.paoChanging || game.sltBoxs || Global.tiaozhaning) return;
    const { userData } = PlayerInfo;
    restoreStages(userData);
    monsters.clsAll();
    userData.stage = userData.bestStage;
    this.#save();
    monsters.setStageMonsterList();
    stopTweens(this.#strip);
    tween(this.#strip)
      .to(0.3, { opacity: 0 })
      .call(() => this.setStage())
      .to(0.3, { opacity: 255 })
      .start();
    this.#goBest.active = false;
    game.leftWindowIn('noMusic');
  }

  showTip(text: string, boss: boolean): void {
    if (game.paoChanging) return;
    this.#tip.show(text, boss ? `boss${boxsMap.mapIndex % 3}` : undefined);
  }

  clsTip(): void {
    this.#tip.hide();
  }
}
