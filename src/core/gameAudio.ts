import type { GameAudioApi } from '../contracts/services.ts';
import { PAGE } from '../data/pages.ts';
import { battleSounds, effects } from '../data/sounds/effects.ts';
import { mainTheme, pvpTheme, rainbowTheme } from '../data/sounds/music.ts';
import { audio } from '../engine/audio/index.ts';
import type { Tune } from '../engine/audio/tune.ts';
import { after } from '../engine/clock.ts';
import { host } from '../host/index.ts';
import { AD, bottom, game, Main, PlayerInfo, publish, Share } from '../singletons.ts';
import { waitForTime } from './clock/waitForTime.ts';
import { isNear } from './features.ts';
import type { GameSet } from './records.ts';
import { conform } from './shape.ts';

type MusicScene = GameAudioApi['musicScene'];

/** Largest number of starts of one effect within `INTERVAL` seconds. More would only be noise. */
const MAX_STARTS = 3;
const INTERVAL = 0.2;

/**
 * Returns the tunes to compute for a scene. Rainbow time is short, so its tune must be ready before it begins. Matches
 * are rare, so their tune is computed for the first match.
 */
const tunesFor = (scene: MusicScene): Record<string, Tune> =>
  scene === 'pvp' ? { pvp: pvpTheme } : { main: mainTheme, ...(isNear('rainbow') && { rainBow: rainbowTheme }) };

function isBattleVisible(): boolean {
  if (game.zhandou) return true;
  const onPage = bottom.nowPage === PAGE.battle || game.sltBoxs !== undefined;
  return onPage && !game.tiaoguo && !game.paoChanging && !Main.hidden;
}

/** Plays sounds and music by name, unless the player has switched them off. */
class SoundPlayer implements GameAudioApi {
  b_audio: boolean;
  b_effect: boolean;
  musicScene: MusicScene = 'main';
  isHide = false;
  readonly #starts = new Map<string, number>();

  constructor({ b_audio, b_effect }: GameSet) {
    this.b_audio = b_audio;
    this.b_effect = b_effect;
    audio.load({ effects });
    this.#playTheme();
    host.lifecycle.onHide(() => this.onHide());
    host.lifecycle.onShow((query) => {
      if (Share?.shareCallBack) Share.callBack?.();
      this.onShow();
      if (query) Main?.shareVisitByQuery?.(query);
    });
  }

  playEff(name: string, semitones = 0): void {
    if (!this.b_effect || AD?.lookAdIng) return;
    const starts = this.#starts.get(name) ?? 0;
    if (starts >= MAX_STARTS) return;
    this.#starts.set(name, starts + 1);
    after(INTERVAL, () => this.#starts.set(name, this.#starts.get(name)! - 1));
    if (!battleSounds.has(name) || isBattleVisible()) audio.playEffect(name, semitones);
  }

  playMainMusic(): void {
    this.#changeScene('main');
  }

  playRainBowMusic(): void {
    this.#changeScene('rainBow');
  }

  playPvPMusic(): void {
    this.#changeScene('pvp');
  }

  #changeScene(scene: MusicScene): void {
    if (scene === this.musicScene) return;
    this.musicScene = scene;
    this.#playTheme();
  }

  loadTunes(): void {
    if (this.b_audio) audio.load({ tunes: tunesFor(this.musicScene) });
  }

  #playTheme(): void {
    this.loadTunes();
    audio.playMusic(this.b_audio ? this.musicScene : undefined);
  }

  setAudio(on: boolean): void {
    this.b_audio = on;
    PlayerInfo.gameSet.b_audio = on;
    PlayerInfo.saveUserData('gameSet');
    this.#playTheme();
  }

  setEffect(on: boolean): void {
    this.b_effect = on;
    PlayerInfo.gameSet.b_effect = on;
    PlayerInfo.saveUserData('gameSet');
  }

  onHide(): void {
    if (Main?.netSaveDisTimeForHide > 10) Main.netSaveData(true);
    this.isHide = true;
    this.suspendOrResume();
  }

  onShow(): void {
    this.isHide = false;
    this.suspendOrResume();
    if (Main) waitForTime();
  }

  suspendOrResume(): void {
    if (this.isHide || AD?.lookAdIng) audio.suspend();
    else audio.resume();
  }
}

/** Starts the sound before the game scene exists. The player's sound switches are therefore loaded first. */
export function startGameAudio(): void {
  const { gameSet } = PlayerInfo;
  const stored = PlayerInfo.loadUserData('gameSet', true);
  publish('GameAudio', new SoundPlayer({ ...gameSet, ...(stored && conform(gameSet, stored)) }));
}
