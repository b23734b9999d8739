import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { CrateField } from './crateField.ts';
import { defaultPlan, savedPlan, savePlan } from './crates.ts';
import { arrangeEditor } from './exclusiveLayout.ts';
import { roadLayout } from './roadLayout.ts';

/** Opens the editor for the monsters' road on the player's match field. */
export function editeMap(): GameWindow {
  const { node, parts } = roadLayout();
  const window = new FullScreenWindow(node, (space) => arrangeEditor(parts, space));
  const field = parts.mapPlace.add(new CrateField(savedPlan(), parts.boxParent));
  /** Ignores taps while the player drags a crate. */
  const unlessBusy = (action: () => void) => () => {
    if (!field.isDragging) action();
  };
  parts.foot.second.tapped = unlessBusy(() => {
    field.plan = defaultPlan();
  });
  parts.foot.main.tapped = unlessBusy(() => {
    savePlan(field.plan);
    window.close();
  });
  onTap(
    parts.closeBtn,
    unlessBusy(() => window.close()),
  );
  return window;
}
