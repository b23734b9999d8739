import { expect, it } from 'vitest';
import { encodeNum } from '../../src/core/encoding.ts';
import type { TextBox } from '../../src/engine/textBox.ts';
import { defaultServices, useServices } from '../../src/host/services.ts';
import { refusalReason } from '../../src/shell/settings/names.ts';
import { type StartOptions, startGame } from '../startGame.ts';

/** Starts a game with an open window, and returns functions to tap its parts. */
function begin(window: 'setNode' | 'nameEdit' | 'deleteCheck', userData: object = {}, options: StartOptions = {}) {
  const world = startGame({ save: { userData: { ...userData } }, ...options });
  world.seconds(2);
  world.Main.open(window);
  world.seconds(1);
  const tapAt = (part: string) => {
    world.tap(world.game[window]!.find(part)!);
    world.seconds(0.5);
  };
  const write = (name: string) => {
    const box = world.game.nameEdit!.find('name') as TextBox;
    box.text = name;
    box.onChange!(name);
  };
  return Object.assign(world, { tapAt, write });
}

const ALL_ON = {
  b_audio: false,
  b_effect: false,
  b_sign: false,
  b_damageHide: true,
  b_damageHide2: true,
  b_star: true,
};

it('all switches are saved for the next start', () => {
  const { tapAt, storage } = begin('setNode');
  for (const name of Object.keys(ALL_ON)) tapAt(name);
  const next = startGame({ storage });
  next.seconds(2);
  expect(next.PlayerInfo.gameSet).toEqual(ALL_ON);
});

it.each([
  ['守殿 小能手', '只能输入汉字、数字和字母'],
  ['我是客服', '昵称中有敏感词！'],
  ['xxAdMiNxx', '昵称中有敏感词！'],
  ['守殿', '昵称未做修改'],
  ['', '请输入昵称'],
  ['守殿2号Pro', undefined],
])('the name "%s" gives the answer %s', (name, answer) => {
  begin('nameEdit', { userName: encodeURIComponent('守殿') });
  expect(refusalReason(name)).toBe(answer);
});

it('names that a service forbids are refused, and invalid answers of the service are ignored', () => {
  begin('nameEdit');
  const answers = [['', null, 7, 'Dudu'], 'Dudu', undefined].map((words) => {
    useServices({ ...defaultServices, minGanCi: () => words as string[] });
    return ['我是dudu', '客服', '守殿'].map(refusalReason);
  });
  useServices();
  const FORBIDDEN = '昵称中有敏感词！';
  expect(answers).toEqual([
    [FORBIDDEN, FORBIDDEN, undefined],
    [undefined, FORBIDDEN, undefined],
    [undefined, FORBIDDEN, undefined],
  ]);
});

it.each<[way: string, before: object, after: object]>([
  ['free', { freeEditName: 1, bag: { items: [{ id: 1001, num: encodeNum(1) }] } }, { diamond: encodeNum(1200) }],
  ['card', { bag: { items: [{ id: 1001, num: encodeNum(1) }] } }, { diamond: encodeNum(1200) }],
  ['pay', {}, { diamond: encodeNum(200) }],
])('a new name is paid for once it is confirmed: %s', (way, before, after) => {
  const userData = { diamond: encodeNum(1200), ...before };
  const { tapAt, write, game, PlayerInfo } = begin('nameEdit', userData, { settings: { payGame: true } });
  write('小能手');
  tapAt(way);
  expect(PlayerInfo.username).toBe('');
  tapAt('confirm');
  tapAt(way);
  expect([PlayerInfo.username, game.nameEdit]).toEqual(['小能手', undefined]);
  expect(PlayerInfo.userData).toMatchObject({ ...after, userName: encodeURIComponent('小能手') });
  expect([PlayerInfo.userData.freeEditName, PlayerInfo.userData.bag.items.length]).toEqual([
    undefined,
    way === 'free' ? 1 : 0,
  ]);
});

it('a video only pays for a new name if it is watched to the end', () => {
  const { tapAt, write, host, PlayerInfo } = begin('nameEdit');
  write('小能手');
  tapAt('confirm');
  host.video = 'cancel';
  tapAt('watch');
  expect(PlayerInfo.username).toBe('');
  host.video = 'success';
  tapAt('watch');
  expect(PlayerInfo.username).toBe('小能手');
});

it('a reset starts a new game, even if the old page saves again', () => {
  const storage = new Map([['boxData.damaged', 'old']]);
  const old = begin('deleteCheck', { bestStage: 60, stage: 60, userName: 'old' }, { storage });
  old.tapAt('confirm');
  expect(old.host.restarts).toBe(0);
  old.tapAt('sure');
  old.tapAt('confirm');
  old.PlayerInfo.saveUserData('userData');
  old.seconds(12);
  old.host.hide();
  expect(old.host.restarts).toBe(1);
  expect([...storage].filter(([key, text]) => text && key !== 'owner')).toEqual([]);

  const next = startGame({ storage });
  next.seconds(2);
  expect(next.PlayerInfo.userData).toMatchObject({ bestStage: 0, stage: 0 });
  expect(next.PlayerInfo.username).toBe('');
});
