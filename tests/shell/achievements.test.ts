import { expect, it } from 'vitest';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { Label } from '../../src/engine/label.ts';
import type { AchievementRow } from '../../src/shell/achievements/achievementsLayout.ts';
import { startGame } from '../startGame.ts';

const none = encodeNum(0);

function begin(achievement: object, achievementLv: object = {}) {
  const counts = { ad: none, diamond: none, sign: none, onLine: 0, add: none, ...achievement };
  const levels = { ad: none, diamond: none, sign: none, onLine: none, add: none, ...achievementLv };
  const world = startGame({
    save: { userData: { achievement: counts as never, achievementLv: levels as never } },
  });
  world.seconds(2);
  const { game, Main, Global, seconds, tap } = world;
  const open = () => {
    Main.open('lianhuaNode');
    seconds(1);
    const all: AchievementRow[] = [];
    const collect = (node: { children: readonly unknown[] }): void => {
      for (const child of node.children as AchievementRow[]) child.desc ? all.push(child) : collect(child);
    };
    collect(game.lianhuaNode!);
    return all;
  };
  const hasRedDot = () => game.node.find('lianhua')!.find('redPoint')?.active === true;
  const total = () => (game.lianhuaNode!.find('totalPer') as Label).text;
  const texts = ({ desc, per, now }: AchievementRow) => [desc.text, per.text, now.text];
  return Object.assign(world, { open, hasRedDot, total, texts, damage: () => Global.achievementConfig.buff, tap });
}

it('each tap claims one level that has been reached, which strengthens the cannons', () => {
  const { open, hasRedDot, total, texts, tap, frames, seconds, game, PlayerInfo, storage } = begin({
    add: encodeNum(999),
  });
  game.leftWindowOut('noMusic');
  frames(2);
  expect(hasRedDot()).toBe(true);
  const rows = open();
  expect([total(), texts(rows[3])]).toEqual(['+0%', ['LV0:所有炮攻击', '+0%', '已累计合成炮台999次']]);
  for (let i = 0; i < 4; i++) {
    tap(rows[3].button);
    frames(2);
  }
  expect(texts(rows[3])).toEqual(['LV2:所有炮攻击', '+5%', '已累计合成炮台999次']);
  expect([total(), hasRedDot()]).toEqual(['+5%', false]);
  expect(decodeNum(PlayerInfo.userData.achievementLv.add)).toBe(2);
  seconds(1);
  const next = startGame({ storage });
  next.seconds(2);
  expect(next.Global.achievementConfig.buff.add).toBe(1.05);
});

it('time online is shown in whole hours, and the last level has no button', () => {
  const { open, texts } = begin({ onLine: 7190, sign: encodeNum(90) }, { onLine: encodeNum(1), sign: encodeNum(15) });
  const [sign, online] = open();
  expect([texts(sign), sign.button.active]).toEqual([['已满级', '+1000%', '已累计签到90次'], false]);
  expect([texts(online), online.button.enabled]).toEqual([['LV1:所有炮攻击', '+1%', '已累计在线1小时'], false]);
});
