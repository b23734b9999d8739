import type { FieldPiece, PaoStats } from '../../contracts/battlePage.ts';
import { cannonId, isGod, isStar, starDetail } from '../../core/cannonKinds.ts';
import { getTfConfig, getZhanLi } from '../../core/cannonRules.ts';
import { decodeNum } from '../../core/encoding.ts';
import { NumMath } from '../../core/numMath.ts';
import { percent } from '../../core/percent.ts';
import type { TowerRecord, TowerSkill } from '../../core/records.ts';
import { breakthroughDesc, godTalentDesc, skillDesc, skillName, starTalentDesc } from '../../data/skillTexts.ts';
import { talouColor2, talouName, talouSkillConfig } from '../../data/towers.ts';
import { Global, Main } from '../../singletons.ts';
import { starsOf, strengthOf } from '../rules/merging.ts';

const EMPTY = {
  name: '',
  lv: '',
  damage: '',
  interval: '',
  range: '',
  critRate: '',
  critical: '',
  skill: '',
  towerSkill: '',
};

/** Texts of the card, by the name of the part that shows them. */
export type PieceTexts = typeof EMPTY;

const hundredths = (value: number): number => Math.round(100 * value) / 100;

/* Towers */

const GRADES = ['I', 'II', 'III'];

/** Returns the text of a tower skill. The colour of the value shows how good it is within its possible range. */
function towerSkill([row, drawn]: TowerSkill, use: 'main' | 'side', share = 1): string {
  const [main, side, text] = talouSkillConfig[row];
  const [least, most] = use === 'main' ? main : side;
  const colour = talouColor2[Math.floor((4 * (drawn - least)) / (most - least))] ?? talouColor2[3];
  return `${text}<color=${colour}>${Math.floor(1000 * drawn * share) / 10}%</c>`;
}

function towerTexts({ lv, d }: FieldPiece): PieceTexts {
  const { t: kind, n = 0, z: main, f: sides = [] } = d as TowerRecord;
  const grade = Math.min(GRADES.length, lv);
  const lines = ['塔楼拥有强大的辅助能力，可在铸造房内建造、进阶和洗练'];
  if (kind > 0) {
    lines[0] = '【主技能·需上场激活】';
    if (main) lines.push(towerSkill(main, 'main', grade / GRADES.length));
    if (sides.length > 0)
      lines.push('', '【副技能·无需上场】', ...sides.slice(0, 3).map((skill) => towerSkill(skill, 'side')));
  }
  return {
    ...EMPTY,
    name: kind > 0 ? `${talouName[kind]} ${GRADES[grade - 1]}阶` : talouName[0],
    lv: `评分${n}`,
    critRate: '辅助塔，无伤害',
    towerSkill: lines.join('\n'),
  };
}

/* Cannons */

function talentText({ lv, d }: FieldPiece, stars: number): string {
  if (!isStar(lv) || stars < 5) return '';
  const talent = decodeNum(starDetail(d)!.tf) || 0.1;
  if (isGod(lv)) return godTalentDesc(talent);
  const { baoji, baoshang } = getTfConfig(false, Math.round(10 * talent));
  return starTalentDesc(Math.round(100 * baoji), 100 * baoshang);
}

function skillTexts(piece: FieldPiece, id: number, stars: number): string {
  const { skill, Grow } = Main.getAttrById(id)!;
  const strong = Grow !== '';
  const title = `${strong && !isGod(piece.lv) ? '高级' : ''}${skillName(Number(skill))}`;
  const lines = [skill ? `【${title}】${skillDesc(Number(skill), strong)}` : '此炮无技能'];
  // Stars don't count in the Fun Challenge.
  if (!Global.tiaozhaning) {
    const more = breakthroughDesc(id);
    if (more) lines.push(`【突破后】${more}`);
    const talent = talentText(piece, stars);
    if (talent) lines.push(`【天赋】${talent}`);
  }
  return lines.join('\n');
}

function cannonTexts(piece: FieldPiece, stats: PaoStats): PieceTexts {
  const { type, lv } = piece;
  const id = cannonId(type, lv);
  const stars = starsOf({ type, record: piece });
  const texts = { ...EMPTY, name: Main.getAttrById(id)!.name, skill: skillTexts(piece, id, stars) };
  const damage = NumMath.numToString(stats.damage);
  if (Global.tiaozhaning) return { ...texts, lv: `战力${getZhanLi(id)}`, critRate: `趣味闯关伤害${damage}` };
  return {
    ...texts,
    // Research levels are counted from 0, but shown from 1.
    lv: `等级:${stars > 0 ? strengthOf(piece) : Main.getResearchLvById(type, lv) + 1}`,
    damage: `伤害：${damage}`,
    interval: `间隔：${hundredths(stats.interval / 60)}秒`,
    range: `范围：${Math.round(1000 * stats.range_ge) / 1000}格`,
    critRate: `暴率：${percent(stats.critRate, 2)}`,
    critical: `暴伤：${percent(stats.critical, 2)}`,
  };
}

/** Returns the texts for a piece. `stats` is only called for cannons. */
export const pieceTexts = (piece: FieldPiece, stats: () => PaoStats): PieceTexts =>
  piece.type === 3 ? towerTexts(piece) : cannonTexts(piece, stats());
