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

const PUBLISH = {
  PlayerInfo: (it: PlayerInfoApi) => (PlayerInfo = it),
  Global: (it: GlobalApi) => (Global = it),
  Net: (it: NetApi) => (Net = it),
  AD: (it: AdApi) => (AD = it),
  Share: (it: ShareApi) => (Share = it),
  Main: (it: MainApi) => (Main = it),
  game: (it: GameApi) => (game = it),
  composeBoxs: (it: ComposeBoxsApi) => (composeBoxs = it),
  bottom: (it: BottomApi) => (bottom = it),
  boxsMap: (it: BoxsMapApi) => (boxsMap = it),
  monsters: (it: MonstersApi) => (monsters = it),
  bullets: (it: BulletsApi) => (bullets = it),
  fights: (it: FightsApi) => (fights = it),
  runs: (it: RunsApi) => (runs = it),
  stageAct: (it: StageActApi) => (stageAct = it),
  GameAudio: (it: GameAudioApi) => (GameAudio = it),
  timer: (it: TimerApi) => (timer = it),
  Guide: (it: GuideApi) => (Guide = it),
  Rank: (it: RankApi) => (Rank = it),
  Research: (it: ResearchApi) => (Research = it),
  Stone: (it: StoneApi) => (Stone = it),
  Store: (it: StoreApi) => (Store = it),
  Trials: (it: TrialsApi) => (Trials = it),
};

type Names = typeof PUBLISH;

/** Sets one of these names. */
export function publish<Name extends keyof Names>(name: Name, it: Parameters<Names[Name]>[0]): void {
  (PUBLISH[name] as (it: unknown) => void)(it);
}

/** Clears all names, so that a restarted game never finds objects of the previous one. */
export function unpublishAll(): void {
  for (const forget of Object.values(PUBLISH)) (forget as unknown as (it: undefined) => void)(undefined);
}
