import { beforeEach, describe, expect, it, vi } from 'vitest';
import { startGameAudio } from '../../src/core/gameAudio.ts';
import { effects } from '../../src/data/sounds/effects.ts';
import * as tunes from '../../src/data/sounds/music.ts';
import { PlayVariation, renderEffect } from '../../src/engine/audio/effect.ts';
import { useAudio } from '../../src/engine/audio/index.ts';
import { silentAudio } from '../../src/engine/audio/silent.ts';
import { renderTune } from '../../src/engine/audio/tune.ts';
import { resetClock, runTick } from '../../src/engine/clock.ts';
import { headlessHost } from '../../src/host/headless.ts';
import { useHost } from '../../src/host/index.ts';
import { startAd } from '../../src/shell/ad.ts';
import { AD, GameAudio, publish, unpublishAll } from '../../src/singletons.ts';

let audio: ReturnType<typeof silentAudio>;
let host: ReturnType<typeof headlessHost>;
let saved: string[];
/** Creates stand-ins for the modules that the sound player uses. */
const createModules = () => ({
  Main: { netSaveDisTimeForHide: 0, onShowKey: false, showFlowTip: vi.fn(), shareVisitByQuery: vi.fn() },
  Global: { getGt: (answer: (now: number) => void) => answer(1000), lastGetTime: 0 } as Record<string, unknown>,
  PlayerInfo: {
    gameSet: { b_audio: true, b_effect: true },
    userData: { bestStage: 0 },
    loadUserData: () => null,
    saveUserData: (key: string) => saved.push(key),
  },
  bottom: { nowPage: 2 } as Record<string, unknown>,
  game: {} as Record<string, unknown>,
  Stone: { node: { active: false } },
});
let modules: ReturnType<typeof createModules>;

const seconds = (count: number) => {
  for (let tick = 0; tick < Math.round(count * 60); tick++) runTick(() => {});
};

beforeEach(() => {
  unpublishAll();
  resetClock();
  saved = [];
  modules = createModules();
  for (const [name, module] of Object.entries(modules)) publish(name as 'Main', module as never);
  audio = silentAudio();
  host = headlessHost();
  useAudio(audio);
  useHost(host);
  startGameAudio();
});

describe('effects', () => {
  it('start at most three times within 0.2 s', () => {
    for (let i = 0; i < 4; i++) GameAudio!.playEff('btn');
    expect(audio.effects.btn).toBe(3);
    seconds(0.2);
    GameAudio!.playEff('btn');
    expect(audio.effects.btn).toBe(4);
  });

  it.each([
    ['on the battle page', {}, true],
    ['in the store', { bottom: { nowPage: 4 } }, false],
    ['in a match', { bottom: { nowPage: 3 }, Main: { hidden: true }, game: { zhandou: {} } }, true],
    ['on a trial map', { bottom: { nowPage: 3 }, game: { sltBoxs: {} } }, true],
    ['under a window that fills the screen', { Main: { hidden: true } }, false],
    ['in the forge', { game: { paoChanging: true } }, false],
  ])('of the battle are only played while it is visible: %s', (_, changes, isPlayed) => {
    for (const [name, fields] of Object.entries(changes)) Object.assign(modules[name as 'game'], fields);
    GameAudio!.playEff('cannonHit');
    GameAudio!.playEff('btn');
    expect(audio.effects).toEqual(isPlayed ? { cannonHit: 1, btn: 1 } : { btn: 1 });
  });
});

describe('music', () => {
  it('depends on the scene and on the switch, which is saved', () => {
    GameAudio!.playRainBowMusic();
    GameAudio!.setAudio(false);
    expect(audio.music).toBeUndefined();
    expect(modules.PlayerInfo.gameSet.b_audio).toBe(false);
    GameAudio!.setAudio(true);
    expect(audio.music).toBe('rainBow');
    expect(saved).toEqual(['gameSet', 'gameSet']);
  });

  it('loads the rainbow tune one stage before rainbow time opens, but not while music is off', () => {
    const load = vi.spyOn(audio, 'load');
    const loaded = () => load.mock.calls.splice(0).flatMap(([{ tunes = {} }]) => Object.keys(tunes));
    const reach = (stage: number) => {
      modules.PlayerInfo.userData.bestStage = stage - 1;
      GameAudio!.loadTunes();
      return loaded();
    };
    expect([reach(29), reach(30)]).toEqual([['main'], ['main', 'rainBow']]);
    GameAudio!.setAudio(false);
    expect(reach(31)).toEqual([]);
    GameAudio!.setAudio(true);
    expect(loaded()).toEqual(['main', 'rainBow']);
  });

  it('pauses while the page is hidden or a video plays', () => {
    startAd();
    const playVideo = vi.spyOn(host.overlay, 'playVideo').mockImplementation(() => {});
    const answer = vi.fn();
    AD.showRewardAd(answer);
    host.hide();
    host.show();
    expect(audio.suspended).toBe(true);
    playVideo.mock.calls[0]![0]('cancel');
    expect(audio.suspended).toBe(false);
    seconds(1);
    expect(answer.mock.calls).toEqual([[2]]);
  });
});

it('an effect gets quieter the more often it is played, until there has been a pause', () => {
  const variation = new PlayVariation();
  const level = (at: number) => variation.play('cannonPao', { loudness: 0, voices: [] }, [0], at).level;
  const [first, , third] = [0, 0, 0].map(level);
  const levels = Array.from({ length: 60 }, (_, i) => level(i / 15));
  expect([first, level(30)]).toEqual([1, expect.closeTo(1)]);
  expect(third).toBeLessThan(0.6);
  // Fifteen effects a second are together no louder than a single one.
  expect(levels.at(-1)! ** 2 * 15).toBeLessThan(1);
});

it('after the player returns, the game clock stops until the time has been read', () => {
  const { getGt } = modules.Global;
  modules.Global.getGt = () => {};
  host.show({ visit: '1' });
  expect(modules.Main.shareVisitByQuery).toHaveBeenCalledWith({ visit: '1' });
  seconds(6);
  expect(modules.Main.showFlowTip).toHaveBeenCalledTimes(2);
  expect(modules.Main.onShowKey).toBe(true);
  modules.Global.getGt = getGt;
  seconds(9);
  expect(modules.Main.showFlowTip).toHaveBeenCalledTimes(3);
  expect(modules.Main.onShowKey).toBe(false);
  expect(modules.Global.lastGetTime).toBe(1000);
});

it('every sound is audible and does not clip', () => {
  const rendered = [
    ...Object.entries(effects).flatMap(([name, effect]) =>
      renderEffect(effect, 24000).map((version) => [name, version] as const),
    ),
    ...Object.entries(tunes).map(([name, tune]) => [name, renderTune(tune, 8000)[0]!] as const),
  ];
  for (const [name, sound] of rendered) {
    const peak = sound.reduce((most, sample) => Math.max(most, Math.abs(sample)), 0);
    expect(peak, name).toBeGreaterThan(0.01);
    expect(peak, name).toBeLessThan(1);
  }
});
