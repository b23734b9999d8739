import type { BoardTab } from '../contracts/battlePage.ts';
import { openingText } from './features.ts';

export type BoardMode = 'normal' | 'editing' | 'forge' | 'challenge' | 'trial';

interface ModeRules {
  /** Tabs that the player can open. */
  tabs: readonly BoardTab[];
  /** Free and automatic building and merging, rainbow time and the sort button work. In other modes they pause. */
  automation: boolean;
  /** What can be merged by hand. "plain" excludes star cannons. */
  merges: 'all' | 'plain' | 'none';
  /** Pieces may be put on a road if it can be rerouted. */
  onRoads: boolean;
  /** The grid uses the lists of the save. Otherwise it has its own lists, which are dropped when the mode ends. */
  saved: boolean;
  /** Only cannons above this level can be used. */
  above: number;
  /** Cells on a tab. By default this is the number that the player has unlocked. */
  capacity?: number;
}

const OWN = { tabs: [1, 2, 3, 4], merges: 'all', onRoads: false, saved: true, above: 0 } as const;

/** Rules of the merge grid in each mode. */
export const MODES: Readonly<Record<BoardMode, ModeRules>> = {
  normal: { ...OWN, automation: true },
  editing: { ...OWN, automation: false, merges: 'plain', onRoads: true },
  forge: { ...OWN, automation: false, merges: 'none' },
  challenge: { ...OWN, automation: false, merges: 'none', saved: false, tabs: [1, 2], capacity: 24 },
  trial: { ...OWN, automation: false, merges: 'none', saved: false, tabs: [1, 2, 4], above: 12 },
};

export const TABS: Readonly<Record<BoardTab, { caption: string; locked: string }>> = {
  1: { caption: '光明', locked: '' },
  2: { caption: '暗影', locked: `暗影炮在${openingText('shadow')}` },
  3: { caption: '塔楼', locked: '该页在获得塔楼后解锁' },
  4: { caption: '神魔', locked: '该页在获得神魔炮后解锁' },
};

/** Largest number of cannons on a tab. Rewards and cannons that return from the field are added even beyond it. */
export const TAB_LIMIT = 80;

export const BOARD_TEXT = {
  full: '合成室已满，请合成后再打造!',
  freeBuildFailed: '合成室已满，自动打造失败!',
  baseTower: '初始塔不能上战场',
  sameTower: '战场上已有同类型塔楼',
  towerLimit: '塔楼上场数量达到上限',
  sameGod: '同种神魔炮只能上场一台',
  editingStar: '编辑模式不能合成星级炮',
  rainbowLocked: `彩虹时刻在${openingText('rainbow')}`,
  rainbowNotFull: '彩虹槽能量未满',
} as const;

export const PAGES = 3;
export const PAGE_CELLS = 16;

/** Space for the cells of a page. With several pages the arrows take some of the width. */
export const GRID_AREA = { width: 700, height: 240, arrows: 56 };

interface SizeBand {
  /** Largest number of cells for which these sizes are used. */
  upTo: number;
  width: number;
  height: number;
  /** Height of a row if there is enough space, so that stars and level cover less of the picture. */
  tallest?: number;
  /** Scale of the piece's picture. */
  scale: number;
  gapX: number;
  gapY: number;
  columns: number;
}

export const SIZE_BANDS: readonly SizeBand[] = [
  { upTo: 12, width: 100, height: 110, scale: 1, gapX: 14, gapY: 10, columns: 6 },
  { upTo: 14, width: 92, height: 102, scale: 1, gapX: 8, gapY: 10, columns: 7 },
  { upTo: 24, width: 90, height: 95, tallest: 115, scale: 0.9, gapX: 0, gapY: 5, columns: 8 },
  { upTo: Number.POSITIVE_INFINITY, width: 70, height: 72, tallest: 90, scale: 0.7, gapX: 2, gapY: 1, columns: 10 },
];
