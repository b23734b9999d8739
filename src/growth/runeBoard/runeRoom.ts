import { stoneUnLockNum } from '../../data/stages.ts';
import { eachTick } from '../../engine/component.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { AD, Main } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { onTap } from '../../ui/tap.ts';
import { showRedDot, watchRecords } from '../../ui/watchRecords.ts';
import { insertedRunes } from '../runes.ts';
import { canBuyRune } from './draws.ts';
import { arrangeRunes, buffLine, CHAINS, DRAWER, type RuneParts, runeBoard, runeLayout } from './runeLayout.ts';
import type { RuneLook, RuneSlot } from './runeSlot.ts';
import { buffText, runeLook, runeState } from './runeTexts.ts';
import { codeOf, kindOf, type Place, SLOT } from './slots.ts';

/** Rotation of the seal in degrees per tick: one turn in two minutes. */
const SEAL_TURN = 360 / 120 / 60;

function slotLook(place: Place): RuneLook {
  const code = codeOf(place);
  const [row, column] = place;
  return code >= 0 ? runeLook(code) : { kind: kindOf(place), code, stage: stoneUnLockNum[row][column] };
}

/** Plays the effect for a new rune or a newly unlocked slot. */
function popIn(slot: RuneSlot, lights: MergeLights): void {
  stopTweens(slot);
  slot.scale = 1.4;
  tween(slot).to(0.25, { scale: 1 }, 'backOut').start();
  lights.flash(slot.x, slot.y);
}

/** Connects the board with the save. Returns a function that updates it; new runes and newly unlocked slots flash. */
function connectBoard({ node, slots, links }: ReturnType<typeof runeBoard>): () => void {
  const lights = node.add(new MergeLights());
  const all = slots.flatMap((row, y) => row.map((slot, x) => ({ slot, place: [y, x] as Place, code: codeOf([y, x]) })));
  for (const { slot, place } of all) {
    const takesRunes = () => codeOf(place) >= 0 || codeOf(place) === SLOT.empty;
    onTap(slot, () => Main.open('stoneAttrNode', place), { when: takesRunes });
    slot.scale = 0;
    tween(slot)
      .wait(0.1 + 0.04 * place[0])
      .to(0.22, { scale: 1 }, 'backOut')
      .start();
  }
  return () => {
    for (const one of all) {
      const look = slotLook(one.place);
      one.slot.show(look);
      const opened = one.code === SLOT.next && look.code === SLOT.empty;
      const filled = look.code >= 0 && look.code !== one.code;
      if (opened || filled) popIn(one.slot, lights);
      one.code = look.code;
    }
    for (const [kind, chain] of links.entries()) {
      for (const [index, link] of chain.entries()) {
        link.look = codeOf(CHAINS[kind].slots[index + 1]) === SLOT.locked ? 'dark' : 'normal';
      }
    }
  };
}

/** Makes the drawer open and close when tapped. Returns a function that updates the list of bonuses in it. */
function connectDrawer({ panel, sheet, handle, lines, noLines }: RuneParts): () => void {
  let open = false;
  const slide = () => {
    const more = Math.max(0, lines.children.length - DRAWER.lines) * DRAWER.line;
    const y = open ? DRAWER.open - DRAWER.closed + more : 0;
    handle.angle = open ? -90 : 90;
    stopTweens(sheet);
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
    for (const line of [...lines.children]) line.destroy();
    for (const [index, rune] of insertedRunes().entries()) {
      lines.add(buffLine(rune.id, ...buffText(rune)).node).y = -index * DRAWER.line;
    }
    noLines.active = lines.children.length === 0;
    slide();
  };
}

/** Opens the rune board: slots that unlock at certain stages, and the bonuses of the runes in them. */
export function stoneNode(): GameWindow | undefined {
  const board = runeBoard();
  const { node, parts } = runeLayout(board.node);
  const room = new FullScreenWindow(node, (space) => arrangeRunes(parts, space));
  const showBoard = connectBoard(board);
  const showBuffs = connectDrawer(parts);
  watchRecords(room, runeState, () => {
    showBoard();
    showBuffs();
  });
  onTap(parts.closeBtn, () => room.close());
  parts.foot.main.tapped = () => Main.open('stoneBuyNode');
  parts.foot.second.tapped = () => Main.open('stoneBookNode');
  showRedDot(parts.foot.main, canBuyRune);
  eachTick(parts.seal, () => {
    parts.seal.angle += SEAL_TURN;
  });
  AD.showInsert();
  return room;
}
