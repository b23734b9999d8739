/*
 * Shows one row per level of the battle pass and claims rewards from a single row or all at once.
 * What a row displays is computed from the season record each time it is filled, so rows hold no
 * state to keep in step. A watcher refills the list when the level, the advanced unlock or the
 * number of claimed rewards changes. The caller must set the height, as the list starts with none.
 */
import { pageTip, tip } from '../../core/tip.ts';
import { passRewards, TOP_LEVEL } from '../../data/battlePass.ts';
import { ITEM } from '../../data/itemIds.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { Main } from '../../singletons.ts';
import { CONTENT_WIDTH } from '../../ui/fullScreenWindow.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { claim, claimAll, claimableAt, isAdvanced, passLevel, season } from './levels.ts';
import { LEVEL_ROW, LevelRow, LIST_TOP, levelsPage, type PassLevel } from './passLayout.ts';
import { unlockAdvanced } from './unlockAdvanced.ts';

const LEVELS = Array.from({ length: TOP_LEVEL }, (_, index) => index + 1);

/** Returns what the row of a level displays. */
function contentOf(level: number): PassLevel {
  const { basic, advanced } = passRewards(level);
  const { geted, h_geted } = season();
  const claimable = claimableAt(level);
  return {
    level,
    basic,
    advanced,
    reached: level <= passLevel(),
    unlocked: isAdvanced(),
    basicTaken: geted.includes(level - 1),
    advancedTaken: h_geted.includes(level - 1),
    claimable: claimable.basic || claimable.advanced,
  };
}

function claimLevel(row: LevelRow, level: number): void {
  // Read this before claiming: `claim` records the level as taken, after which both flags would be
  // false and `celebrate` would have nothing to animate.
  const { basic, advanced } = claimableAt(level);
  const gains = claim([level]);
  if (gains.length === 0) return;
  row.show(contentOf(level));
  row.celebrate(basic, advanced);
  // Pass coins alone get the short message; any other item adds that it was put in the backpack.
  pageTip(gains.some(({ id }) => id !== ITEM.passCoin) ? '领取成功，道具已放入背包' : '领取成功');
}

/** Claims all available rewards and shows them in a popup. */
export function claimAllLevels(): void {
  const gains = claimAll();
  if (gains.length > 0) Main.open('claimedPassRewards', gains);
  else tip('暂无可领取的奖励');
}

/** Creates the rewards tab, 奖励. */
export function levelsTab(closeWindow: () => void) {
  const { node, parts } = levelsPage();
  /** Level when the list was last visible. Levels above it are new and get highlighted. */
  let lastSeenLevel = passLevel();
  const list = new ScrollList<number, LevelRow>({
    width: CONTENT_WIDTH + 28,
    height: 0,
    rowHeight: LEVEL_ROW.height,
    gap: LEVEL_ROW.gap,
    make: () => new LevelRow(),
    fill(row, level) {
      row.show(contentOf(level));
      row.claim.tapped = () => claimLevel(row, level);
      // If the level rises from 5 to 7, rows 6 and 7 are highlighted.
      if (level > lastSeenLevel && level <= passLevel()) row.highlight();
    },
  });
  parts.listNode.add(list);
  parts.unlock.tapped = () => unlockAdvanced(closeWindow);
  watchRecords(
    node,
    () => [passLevel(), isAdvanced(), season().geted.length, season().h_geted.length].join(),
    () => {
      parts.unlock.active = !isAdvanced();
      list.items = LEVELS;
      // Must follow the refill, because updating it first would leave no level above it to
      // highlight.
      lastSeenLevel = passLevel();
    },
  );
  return {
    node,
    /** Sets the height of the list. The first call scrolls to the player's level. */
    setListHeight(height: number): void {
      // A height of 0 means that the list hasn't been laid out yet, so later calls keep the scroll
      // position.
      const isFirst = list.height === 0;
      list.height = height;
      // Moves the centre down by half the height, which keeps the top edge at `LIST_TOP`.
      list.y = -LIST_TOP - height / 2;
      list.items = LEVELS;
      // Puts the player's row in the middle: the centre of level 10 is about 9.5 row steps down,
      // less half the visible height.
      if (isFirst) list.offset = (passLevel() - 0.5) * (LEVEL_ROW.height + LEVEL_ROW.gap) - height / 2;
    },
  };
}
