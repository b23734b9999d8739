/*
 * Builds the full-screen rune board and keeps it in step with the save. Two helpers wire up the
 * slots and the drawer, and each returns an update function; one watcher on runeState calls both.
 * The slots remember the code they last showed, which is how an update tells a change from a mere
 * redraw.
 */
import { stoneUnLockNum } from '../../data/stages.ts';
import { eachTick } from '../../engine/component.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { AD, Main } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { onTap } from '../../ui/tap.ts';
import { bindRedDot, watchRecords } from '../../ui/watchRecords.ts';
import { popIn } from '../popIn.ts';
import { insertedRunes } from '../runes.ts';
import { canBuyRune } from './chests.ts';
import { arrangeRunes, buffLine, CHAINS, DRAWER, type RuneParts, runeBoard, runeLayout } from './runeLayout.ts';
import type { RuneLook } from './runeSlot.ts';
import { buffText, runeLook, runeState } from './runeTexts.ts';
import { codeOf, kindOf, type Place, SLOT } from './slots.ts';

/** Rotation of the seal in degrees per tick: one turn in two minutes. */
const SEAL_TURN = 360 / 120 / 60;

/**
 * Codes from 0 up are runes; negative codes are slot states, which get the stage from
 * stoneUnLockNum at the same row and column.
 */
function slotLook(place: Place): RuneLook {
  const code = codeOf(place);
  const [row, column] = place;
  return code >= 0 ? runeLook(code) : { kind: kindOf(place), code, stage: stoneUnLockNum[row][column] };
}

/** Connects the board with the save. Returns a function that updates it; new runes and newly unlocked slots flash. */
function connectBoard({ node, slots, links }: ReturnType<typeof runeBoard>): () => void {
  const lights = node.add(new MergeLights());
  const cells = slots.flatMap((row, y) =>
    row.map((slot, x) => {
      const place: Place = [y, x];
      // Starting from the current code keeps runes that are already in place from flashing when
      // the board opens.
      return { slot, place, shownCode: codeOf(place) };
    }),
  );
  for (const { slot, place } of cells) {
    // Evaluated through codeOf each time, so a slot that unlocks while the board is open needs no
    // new handler.
    const isUnlocked = () => codeOf(place) >= 0 || codeOf(place) === SLOT.empty;
    onTap(slot, () => Main.open('stoneAttrNode', place), { when: isUnlocked });
    slot.scale = 0;
    // Rows appear one after another: row 0 waits 0.1, row 3 waits 0.22.
    tween(slot)
      .wait(0.1 + 0.04 * place[0])
      .to(0.22, { scale: 1 }, 'backOut')
      .start();
  }
  return () => {
    for (const cell of cells) {
      const { slot, place, shownCode } = cell;
      const look = slotLook(place);
      slot.show(look);
      const unlocked = shownCode === SLOT.next && look.code === SLOT.empty;
      // Putting rune 5 into an empty slot flashes once, since shownCode is 5 on the next update.
      // Taking a rune out gives a negative code and no flash.
      const filled = look.code >= 0 && look.code !== shownCode;
      if (unlocked || filled) popIn(slot, lights, 1.4);
      cell.shownCode = look.code;
    }
    for (const [kind, chain] of links.entries()) {
      for (const [index, link] of chain.entries()) {
        // A link joins slot index to slot index + 1 of its chain and is dark while the later one
        // is locked.
        link.look = codeOf(CHAINS[kind].slots[index + 1]) === SLOT.locked ? 'dark' : 'normal';
      }
    }
  };
}

/** Makes the drawer open and close when tapped. Returns a function that updates the list of bonuses in it. */
function connectDrawer({ panel, sheet, handle, lines, noLines }: RuneParts): () => void {
  let open = false;
  const slide = () => {
    // Lines beyond DRAWER.lines make the open drawer slide further, by one line height each.
    const extraHeight = Math.max(0, lines.children.length - DRAWER.lines) * DRAWER.line;
    const y = open ? DRAWER.open - DRAWER.closed + extraHeight : 0;
    handle.angle = open ? -90 : 90;
    stopTweens(sheet);
    // The duration follows the distance, so the speed stays the same: 500 units take 0.25.
    tween(sheet)
      .to(Math.abs(y - sheet.y) / 2000, { y }, 'quadOut')
      .start();
  };
  onTap(
    panel,
    () => {
      open = !open;
      slide();
    },
    { pressed: () => {} },
  );
  return () => {
    // Loops over a copy, so that removing lines can't disturb the iteration.
    for (const line of [...lines.children]) line.destroy();
    for (const [index, rune] of insertedRunes().entries()) {
      lines.add(buffLine(rune.id, ...buffText(rune)).node).y = -index * DRAWER.line;
    }
    noLines.active = lines.children.length === 0;
    // Runs even without a tap, so an open drawer adjusts to the new number of lines.
    slide();
  };
}

/** Opens the rune board: slots that unlock at certain stages, and the bonuses of the runes in them. */
export function stoneNode(): GameWindow | undefined {
  const board = runeBoard();
  const { node, parts } = runeLayout(board.node);
  const window = new FullScreenWindow(node, (space) => arrangeRunes(parts, space));
  const updateBoard = connectBoard(board);
  const updateDrawer = connectDrawer(parts);
  watchRecords(window, runeState, () => {
    updateBoard();
    updateDrawer();
  });
  onTap(parts.closeBtn, () => window.close());
  parts.foot.main.tapped = () => Main.open('stoneBuyNode');
  parts.foot.second.tapped = () => Main.open('stoneBookNode');
  // canBuyRune looks at the single-rune chest only: one ticket, 300 gems or the free tutorial draw
  // satisfies it.
  bindRedDot(parts.foot.main, canBuyRune);
  eachTick(parts.seal, () => {
    parts.seal.angle += SEAL_TURN;
  });
  AD.showInsert();
  return window;
}
