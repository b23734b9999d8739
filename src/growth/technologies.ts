import type { ResearchBuff } from '../contracts/global.ts';
import { decodeNum } from '../core/encoding.ts';
import { researchType } from '../data/technologies.ts';
import { bottom, composeBoxs, Global, PlayerInfo } from '../singletons.ts';

/** What each technology raises, by id. */
const BUFFS: readonly (keyof ResearchBuff)[] = [
  'autoComposeTime',
  'composeNum',
  'addNum',
  'addResumeSpeed',
  'addLv2',
  'addLv3',
  'addLv4',
  'addLv5',
  'cannonDamage',
  'magicDamage',
  'equipMaxNum',
];

/** Cut to two decimals, as the research page shows it. */
export const technologyValue = (id: number, level: number): number =>
  Math.floor(level * Number(researchType[id].num) * 100) / 100;

export function updateTechnologyById(id: number): void {
  const buff = BUFFS[id];
  if (buff) Global.researchBuff[buff] = technologyValue(id, decodeNum(PlayerInfo.researchData.research4[id]));
}

export function updateTechnologyAttr(): void {
  for (const id of BUFFS.keys()) updateTechnologyById(id);
  const { composeNum, addNum, addResumeSpeed, equipMaxNum } = Global.researchBuff;
  PlayerInfo.userData.maxComposeNum = Global.initialMaxComposeNum + composeNum;
  Global.addBoxMaxNum = Global.initialAddBoxMaxNum + addNum;
  Global.addBoxDisCd = Global.oAddBoxDisCd - addResumeSpeed;
  Global.equipNum = Global.equipBaseNum + equipMaxNum;
  // At the start of the game the page isn't there yet.
  bottom?.setAddCd();
  bottom?.setAddNum();
  composeBoxs?.updateSwitchLb();
}
