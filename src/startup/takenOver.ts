import type { Stage } from '../engine/stage.ts';
import { custom, label } from '../engine/tree.ts';
import { host } from '../host/index.ts';
import { GameAudio } from '../singletons.ts';
import { backdrop } from '../ui/backdrop.ts';
import { Button, MAIN } from '../ui/button.ts';
import { onPanel, Popup } from '../ui/popup.ts';
import { onPaper } from '../ui/style.ts';

/**
 * Called when another page has taken over the save. This page stops, and offers to restart with the latest progress.
 */
export function showTakenOver(stage: Stage): void {
  GameAudio?.onHide();
  const { node, parts } = onPanel(
    'popup',
    new Popup({ width: 660, height: 400, title: '游戏已在别处打开', cross: false }),
    label(
      '',
      '为了保护进度，这里先停一下。\n点击继续，载入最新的进度。',
      { ...onPaper(29), lineHeight: 1.5 },
      { y: 50 },
    ),
    custom('goOn', new Button('继续', MAIN), { y: -90 }),
  );
  parts.goOn.tapped = () => host.restart();
  const page = backdrop(stage);
  page.name = 'elsewhere';
  page.add(node);
  stage.play(page);
  node.open();
}
