import type {
  BottomApi,
  BoxsMapApi,
  BulletsApi,
  ComposeBoxsApi,
  FightsApi,
  GameApi,
  MonstersApi,
  RunsApi,
  StageActApi,
} from './contracts/board.ts';
import type { ResearchApi, StoneApi } from './contracts/growth.ts';
import type { GuideApi } from './contracts/guide.ts';
import type { TrialsApi } from './contracts/modes.ts';
import type { RankApi } from './contracts/rewards.ts';
import type { AdApi, GameAudioApi, NetApi, PlayerInfoApi, ShareApi, TimerApi } from './contracts/services.ts';
import type { MainApi } from './contracts/shell.ts';
import type { StoreApi } from './contracts/store.ts';
import type { GlobalApi } from './core/global.ts';

/**
 * Central registry of the game's services and controllers. Features reach each other through these names and never
 * import each other. The owner of a name publishes it when it is created. Names that may be missing have `undefined`
 * in their type.
 */

export let PlayerInfo!: PlayerInfoApi;
export let Global!: GlobalApi;
export let Net!: NetApi;
export let AD!: AdApi;
export let Share!: ShareApi;
export let Main!: MainApi;
export let game!: GameApi;
export let composeBoxs!: ComposeBoxsApi;
export let bottom!: BottomApi;
export let boxsMap!: BoxsMapApi;
export let monsters!: MonstersApi;
export let bullets!: BulletsApi;
export let fights!: FightsApi;
export let runs!: RunsApi;
export let stageAct!: StageActApi;
export let GameAudio: GameAudioApi | undefined;
export let timer: TimerApi | undefined;
export let Guide: GuideApi | undefined;
export let Rank: RankApi | undefined;
export let Research: ResearchApi | undefined;
export let Stone: StoneApi | undefined;
export let Store: StoreApi | undefined;
export let Trials: TrialsApi | undefined;

/** Other modules can only read an exported variable, so each name needs a function that sets it. */
const SETTERS = {
  PlayerInfo: (value: PlayerInfoApi) => (PlayerInfo = value),
  Global: (value: GlobalApi) => (Global = value),
  Net: (value: NetApi) => (Net = value),
  AD: (value: AdApi) => (AD = value),
  Share: (value: ShareApi) => (Share = value),
  Main: (value: MainApi) => (Main = value),
  game: (value: GameApi) => (game = value),
  composeBoxs: (value: ComposeBoxsApi) => (composeBoxs = value),
  bottom: (value: BottomApi) => (bottom = value),
  boxsMap: (value: BoxsMapApi) => (boxsMap = value),
  monsters: (value: MonstersApi) => (monsters = value),
  bullets: (value: BulletsApi) => (bullets = value),
  fights: (value: FightsApi) => (fights = value),
  runs: (value: RunsApi) => (runs = value),
  stageAct: (value: StageActApi) => (stageAct = value),
  GameAudio: (value: GameAudioApi) => (GameAudio = value),
  timer: (value: TimerApi) => (timer = value),
  Guide: (value: GuideApi) => (Guide = value),
  Rank: (value: RankApi) => (Rank = value),
  Research: (value: ResearchApi) => (Research = value),
  Stone: (value: StoneApi) => (Stone = value),
  Store: (value: StoreApi) => (Store = value),
  Trials: (value: TrialsApi) => (Trials = value),
};

type Setters = typeof SETTERS;

/** Sets one of these names. */
export function publish<Name extends keyof Setters>(name: Name, value: Parameters<Setters[Name]>[0]): void {
  (SETTERS[name] as (value: unknown) => void)(value);
}

/** Clears all names, so that a restarted game never finds objects of the previous one. */
export function unpublishAll(): void {
  for (const set of Object.values(SETTERS)) (set as (value: never) => void)(undefined as never);
}
