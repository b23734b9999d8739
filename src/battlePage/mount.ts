import type { Node } from '../engine/node.ts';
import { publish } from '../singletons.ts';
import { AutoPlay } from './auto/autoPlay.ts';
import type { BattlePage } from './battlePage.ts';
import { barLayout } from './bottom/barLayout.ts';
import { BottomBar } from './bottom/bottomBar.ts';
import { PaoDetails } from './details/paoDetails.ts';
import { FieldPlacement } from './game/fieldPlacement.ts';
import { gameMethods } from './game/gameMethods.ts';
import { Hints } from './game/hints.ts';
import { MainGame } from './game/mainGame.ts';
import { connectWindowButtons, type WindowEntry } from './game/windowButtons.ts';
import { MergeGrid } from './grid/mergeGrid.ts';
import { FightMode } from './modes/fightMode.ts';
import { ForgeMode } from './modes/forgeMode.ts';
import { FormationEditor } from './modes/formationEditor.ts';
import { Runs } from './runs/runs.ts';
import { Ufo } from './ufo/ufo.ts';

/** Adds the counters, the merge grid and the buttons to the battle page, and the bottom bar to `main`. */
export function mountControls(page: BattlePage, main: Node, entries: readonly WindowEntry[]): void {
  page.page.addComponent(new Runs());
  const bar = barLayout();
  const editor = new FormationEditor(page, bar.parts);
  const place = new FieldPlacement(page);
  const fightMode = new FightMode(page, bar.parts, place);
  const modes = { editor, fightMode, forgeMode: new ForgeMode(page, bar.parts) };
  const game = new MainGame(page, editor);
  publish('game', Object.assign(game, gameMethods(page, new PaoDetails(main, page.midUiNode), modes)));
  page.page.addComponent(game);
  // On a node that is updated after the field. Otherwise a new map would be drawn once at the old position.
  page.numberNode.addComponent(place);
  page.composeTable.addComponent(new MergeGrid(page, editor));
  main.add(bar.node).addComponent(new BottomBar(bar.parts, page.flyNode));
  page.page.addComponent(editor);
  page.page.addComponent(fightMode);
  page.page.addComponent(new Hints(page, bar.parts.buildBtn));
  page.page.addComponent(new AutoPlay(page));
  page.page.addComponent(new Ufo(page));
  connectWindowButtons(page, entries);
}
