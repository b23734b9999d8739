/*
 * Maps skill ids to functions that build the message for a player. The side is chosen by whose
 * field is affected, not by who used the skill, so `mine` can report an opponent's attack as well
 * as one's own success. A missing function means there is no text for that case.
 */
import { SKILL } from '../../data/matchSkills.ts';

/** Messages for a used skill: `mine` if it affects the player's own field, `theirs` if it affects the opponent's. */
interface SkillMessage {
  /**
   * The meaning of `value` depends on the skill: cannons hit, stock added, silver or monsters
   * removed. Functions without a parameter have their numbers written into the text, so these must
   * be changed by hand along with the rules.
   */
  mine?: (value: number) => string;
  theirs?: (value: number) => string;
}

export const SKILL_MESSAGES: Readonly<Record<number, SkillMessage>> = {
  [SKILL.harass]: { mine: () => '对方发动了骚扰' },
  [SKILL.clouds]: { mine: () => '对方对你使用了瞒天' },
  [SKILL.misfire]: { mine: (hit) => `有${hit}个炮台中了对方的哑火` },
  [SKILL.plot]: { mine: () => '对方发动陷害，招募了BOSS' },
  [SKILL.recruit]: {
    mine: (more) => `对方发动招募，我方怪物增加${more}库存`,
    theirs: (more) => `招募成功，对方怪物增加${more}库存`,
  },
  [SKILL.incite]: { mine: () => '对方发动煽动，我方怪物加速' },
  [SKILL.spines]: { mine: () => '对方发动猬甲，我方怪物免伤50%' },
  [SKILL.cleanse]: { mine: () => '净化成功' },
  [SKILL.inspire]: { mine: () => '我方所有炮台伤害翻倍' },
  [SKILL.heal]: { mine: () => '治疗生效，无敌时间2秒' },
  [SKILL.shareWealth]: {
    // Here the value is the resulting amount of silver, while for `windfall` it is the gain.
    mine: (silver) => `对方发动均富，银币变为${silver}`,
    theirs: (silver) => `发动均富，银币变为${silver}`,
  },
  [SKILL.windfall]: {
    mine: (silver) => `暴富获得${silver}银币`,
    theirs: (silver) => `对方发动暴富，获得${silver}银币`,
  },
  [SKILL.snap]: { mine: (gone) => `本次响指消灭了${gone}个怪物` },
  [SKILL.gatherSpirit]: { mine: (more) => `本次聚灵增加了${more}点攻击` },
  [SKILL.work]: { mine: (silver) => `打工获得${silver}银币` },
  [SKILL.rally]: { mine: () => '对方发动集结，我方怪物增加5库存', theirs: () => '集结成功，对方怪物增加5库存' },
  [SKILL.pressPrices]: { mine: () => '对方发动压价，银币获得降低20%' },
  [SKILL.dragonMight]: { mine: () => '发动龙威，所有怪物减少50%血量', theirs: () => '对方发动了龙威' },
  [SKILL.dreamBack]: { mine: () => '发动梦回，所有怪物回到5秒前的位置', theirs: () => '对方发动了梦回' },
  [SKILL.tamper]: { mine: () => '对方发动了篡改，炮台被改变', theirs: () => '篡改成功' },
  [SKILL.poisonLore]: { mine: () => '全体怪物中毒，其他毒伤受到增幅5秒' },
};
