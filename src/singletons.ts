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
} from './contracts/battlePage.ts';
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

/** Saved records of the player. */
export let PlayerInfo!: PlayerInfoApi;
/** Tuning values, switches and bonuses that change while the game runs. */
export let Global!: GlobalApi;
/** Reports to the operator's services. */
export let Net!: NetApi;
/** Rewarded videos and banners. */
export let AD!: AdApi;
/** Invitations and screen recording. */
export let Share!: ShareApi;
/** The game scene: opens windows and turns pages. */
export let Main!: MainApi;
/** The battle page. */
export let game!: GameApi;
/** The merge grid. */
export let composeBoxs!: ComposeBoxsApi;
/** The bottom bar, with the build button. */
export let bottom!: BottomApi;
/** The battlefield. */
export let boxsMap!: BoxsMapApi;
/** The waves of monsters. */
export let monsters!: MonstersApi;
/** The shots on the battlefield. */
export let bullets!: BulletsApi;
/** Special fights, which replace the player's own battle for a while. */
export let fights!: FightsApi;
/** Boosts and automatic modes that run for some time. */
export let runs!: RunsApi;
/** The player's current stage. */
export let stageAct!: StageActApi;
/** Music and sound effects. */
export let GameAudio: GameAudioApi | undefined;
/** The game's clock. */
export let timer: TimerApi | undefined;
/** The tutorial. */
export let Guide: GuideApi | undefined;
/** The ranking page. */
export let Rank: RankApi | undefined;
/** The research page. */
export let Research: ResearchApi | undefined;
/** The rune board. */
export let Stone: StoneApi | undefined;
/** The store page. */
export let Store: StoreApi | undefined;
/** The page of the side modes. */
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
