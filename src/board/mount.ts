/*
 * Attaches the board's components to the nodes of the battle page and the bottom bar to the main
 * node, then connects the entrances to the page.
 */
import type { Node } from '../engine/node.ts';
import type { BattlePage } from './battlePage.ts';
import { barLayout } from './bottom/barLayout.ts';
import { BottomBar } from './bottom/bottomBar.ts';
import { connectDoors, type Entrance } from './game/doors.ts';
import { Hints } from './game/hints.ts';
import { MainGame } from './game/mainGame.ts';
import { BoxsCompose } from './grid/boxsCompose.ts';
import { Runs } from './runs/runs.ts';

/** Brings counters, merge grid and buttons onto the battle page, and the bar below all pages. */
export function mountBoard(page: BattlePage, main: Node, entrances: readonly Entrance[]): void {
  page.page.addComponent(new Runs());
  page.page.addComponent(new MainGame(page));
  page.composeTable.addComponent(new BoxsCompose(page));
  // One layout gives the node to add and the parts that BottomBar and Hints share, so it comes
  // before both.
  const bar = barLayout();
  main.add(bar.node).addComponent(new BottomBar(bar.parts, page.flyNode));
  page.page.addComponent(new Hints(page, bar.parts.buildBtn));
  connectDoors(page, entrances);
}
