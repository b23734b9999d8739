import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import { Main } from '../../singletons.ts';
import { TIME_FORMAT } from '../../ui/countdown.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { SECOND } from '../core/constants.ts';
import type { MatchRecord } from '../core/entry.ts';
import { Replay } from '../play/liveMatch.ts';
import { arrangeReplay } from './battleLayout.ts';
import { BattleScene } from './battleScene.ts';
import { showDetailsOnTap } from './fieldTouches.ts';

/** Frames per tick for each speed button. The first button advances by one frame and then pauses. */
const SPEEDS = [0, 0, 1, 2, 3, 8] as const;

const DAMAGED = '没有录像';

const clockOf = (frames: number): string => TIME_FORMAT.short(Math.floor(frames / SECOND));

/** Replays a recorded match. The player can change the speed. */
export function replayBattle(record: MatchRecord): GameWindow | undefined {
  const scene = new BattleScene();
  const { parts, window } = scene;
  const me = record.isPlayer1 ? 1 : 2;
  let replay: Replay;
  try {
    if (record.packs.length === 0) throw new Error();
    replay = new Replay(record, scene);
    scene.show(replay.match, me);
  } catch {
    // The record is damaged, or an older version of the game has written it.
    tip(DAMAGED);
    window.destroy();
    return undefined;
  }

  arrangeReplay(parts);
  parts.surrender.tapped = () => window.close();
  for (const side of replay.match.sides) showDetailsOnTap(scene.viewOf(side).field, (cell) => scene.showDetails(cell));
  parts.recordSpeeds.items.forEach((button, index) => {
    button.tapped = () => {
      if (replay.isOver) {
        // Restart the replay.
        window.close(() => Main.open('zhandou', record));
        return;
      }
      replay.speed = SPEEDS[index];
      parts.recordSpeed.text = replay.speed ? `当前${replay.speed}倍速` : '当前已暂停';
      if (index === 0) step(() => replay.step());
    };
  });

  /** Runs a step and closes the replay if a frame turns out to be damaged. */
  function step(go: () => void): void {
    try {
      go();
    } catch (error) {
      console.warn('replay', error);
      replay.speed = 0;
      tip(DAMAGED);
      window.close();
    }
  }

  let shown = -1;
  let ended = false;
  eachTick(window, () => {
    step(() => replay.tick());
    scene.tick();
    if (replay.isOver && !ended) {
      ended = true;
      parts.recordSpeed.text = '录像结束';
      if (record.gone) {
        tip(record.gone === me ? '我方认输' : '对方认输', { timeScale: 2 });
        scene.showDefeat(record.gone);
      }
    }
    if (replay.position === shown) return;
    shown = replay.position;
    const { length } = record.packs;
    parts.recordProgress.share = shown / length;
    parts.recordProgress.text = `${clockOf(shown)} / ${clockOf(length)}`;
  });
  return window;
}
