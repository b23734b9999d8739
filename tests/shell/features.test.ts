import { expect, it, vi } from 'vitest';
import type { Label } from '../../src/engine/label.ts';
import type { RoundButton } from '../../src/ui/roundButton.ts';
import { startGame } from '../startGame.ts';

vi.mock('../../src/data/features.ts', async (load) => {
  const table = await load<typeof import('../../src/data/features.ts')>();
  Object.assign(table.FEATURES.pet, { from: 161 });
  Object.assign(table.FEATURES.doubleDamage, { from: 58, picture: undefined });
  Object.assign(table.FEATURES.quests, { from: 61, picture: undefined });
  return table;
});

it('a feature unlocks, is announced and is previewed at the stage in its table row', () => {
  const world = startGame({ save: { userData: { stage: 149, bestStage: 149 } } });
  const { game, Main, PlayerInfo, seconds } = world;
  const text = (window: 'unlock' | 'unlockAdvanceNode', label: string) =>
    (game[window]?.find(label) as Label | undefined)?.text;
  const reach = (stage: number) => {
    PlayerInfo.userData.bestStage = stage - 1;
    Main.checkUnlock();
    seconds(1);
    const popup = text('unlock', 'text');
    Main.hidePop();
    seconds(1);
    Main.open('unlockAdvanceNode');
    const next = [(Main.node.find('unlockBtn') as RoundButton).caption, text('unlockAdvanceNode', 'barText')];
    game.unlockAdvanceNode!.close();
    seconds(1);
    return { popup, hasButton: game.node.find('leftMenu')!.find('pet')!.active, next };
  };
  expect(reach(151)).toEqual({ popup: undefined, hasButton: false, next: ['161关', '第161关解锁'] });
  expect(reach(161)).toEqual({ popup: '宠物系统已解锁！', hasButton: true, next: ['191关', '第191关解锁'] });
});

it('a feature without a picture opens without a popup, and a larger battlefield at that stage is announced', () => {
  const { game, Main, PlayerInfo, seconds } = startGame({ save: { userData: { stage: 56, bestStage: 56 } } });
  const reach = (stage: number, button: string) => {
    PlayerInfo.userData.bestStage = stage - 1;
    Main.checkUnlock();
    seconds(1);
    return [game.node.find(button)!.active, (game.unlock?.find('text') as Label | undefined)?.text];
  };
  seconds(1);
  expect(reach(58, 'doubleDamageBtn')).toEqual([true, undefined]);
  expect(reach(61, 'questBtn')).toEqual([true, '地图又升级了\n编辑地图可改变路线']);
});
