/*
 * Builds the titles and texts of the detail cards for skills, technologies and cannons. Each call
 * reads the current values of the side or cannon, so the result is a snapshot that doesn't follow
 * later changes.
 */
import { percent } from '../../core/percent.ts';
import { supportKinds } from '../../data/matches.ts';
import { matchSkills, matchTechs, skillText, techText } from '../../data/matchSkills.ts';
import { skillDesc, skillName } from '../../data/skillTexts.ts';
import { Main } from '../../singletons.ts';
import type { Cannon } from '../core/cannon.ts';
import { SECOND } from '../core/constants.ts';
import type { Side } from '../core/side.ts';
import { MAX_TECH_LEVEL } from '../core/techs.ts';

/** Name and description for a `DetailCard`, with the current values of the match. */
export interface Details {
  title: string;
  text: string;
}

const VALUE = '#8CFF6B';

export const skillDetails = ({ skills }: Side, id: number): Details => ({
  title: matchSkills[id].name,
  text: skillText(id, skills.fullCooldown(id) / SECOND),
});

export function techDetails({ techs }: Side, id: number): Details {
  const level = techs.level(id);
  // The price remains for owned technologies below the highest level. Ownership is checked first,
  // so one that isn't owned shows its share even at that level.
  let next = `下一级所需银币${techs.price(id)}`;
  if (!techs.owns(id)) next = `等级跟随绑定科技，发挥${percent(techs.share(id))}能力`;
  else if (level >= MAX_TECH_LEVEL) next = '当前已满级';
  return {
    title: level > 0 ? `${matchTechs[id].name} lv${level}` : matchTechs[id].name,
    text: `${techText(id)}\n<color=${VALUE}>${next}</c>`,
  };
}

export function cannonDetails({ id, baseDamage, fullInterval, reach, hitsOneTarget }: Cannon): Details {
  const { name, skill, Grow } = Main.getAttrById(id)!;
  // Rounds to three decimals: a third of a second reads 0.333.
  const seconds = Math.round((1000 * fullInterval) / SECOND) / 1000;
  const attackLines = [
    `伤害:${baseDamage}    攻击间隔:${seconds}秒`,
    `范围:${Math.round(100 * reach) / 100}格  ${hitsOneTarget ? '单体炮' : '群体炮'}`,
  ];
  const skillLine = skill
    ? `${skillName(Number(skill))}：${skillDesc(Number(skill), Grow !== '', VALUE)}`
    : '此炮无技能';
  // A support cannon gets two lines, since one notice replaces both attack lines; others get
  // three.
  const lines = [...(supportKinds.includes(id) ? ['辅助功能，无法攻击'] : attackLines), skillLine];
  return { title: name, text: lines.join('\n') };
}
