import { isHard } from '../core/accountOdds.ts';
import { decodeNum } from '../core/encoding.ts';
import { channel } from '../host/channel.ts';
import { Global, Guide, game, Main, monsters, PlayerInfo } from '../singletons.ts';
import type { BattleEnv, TypeBuffs } from './core/model.ts';

/** Returns the bonuses for one type of cannon. They are getters, so they always have the current value. */
const buffsOf = (type: 'cannon' | 'magic'): TypeBuffs => ({
  get towerCrit() {
    return Global.talouBuff[`${type}Bj`];
  },
  get towerDamage() {
    return Global.talouBuff[`${type}Da`];
  },
  get towerSpeed() {
    return Global.talouBuff[`${type}Gs`];
  },
  get runeCrit() {
    return Global.stoneBuff[`${type}Critical`];
  },
  get runeDamage() {
    return Global.stoneBuff[`${type}Damage`];
  },
  get runeCritRate() {
    return Global.stoneBuff[`${type}CritRate`];
  },
  get runeInterval() {
    return Global.stoneBuff[`${type}Interval`];
  },
  get researchDamage() {
    return Global.researchBuff[`${type}Damage`];
  },
  get medalDamage() {
    return Global.medalBuff[`${type}Damage`];
  },
  get challengeDamage() {
    return Global.tiaozhanBuff[type];
  },
});

/** Gives the battle access to the current state of the game. */
export const battleEnv: BattleEnv = {
  get stage() {
    return PlayerInfo.userData.stage;
  },
  get doubleSpeed() {
    return game.doubleSpeed;
  },
  get doubleDamage() {
    return game.doubleDamage;
  },
  get tzSkill() {
    return Global.tzSkill;
  },
  get hardMode() {
    return isHard();
  },
  get hardChannel() {
    return channel.toughMonsters;
  },
  get wavePaused() {
    // A lesson starts after the banner of a stage, and holds its monsters back.
    if (Guide?.holdsWave && monsters.time > monsters.headTime / 2) return true;
    return game.editing || Boolean(game.equipWindow);
  },
  get editing() {
    return game.editing;
  },
  get pet() {
    const { pet } = PlayerInfo.userData;
    return pet.id >= 0 ? pet : undefined;
  },
  get bossHpCut() {
    return Global.talouBuff.bossHp;
  },
  get monsterHpCut() {
    return Global.talouBuff.guaiHp;
  },
  getAttrById: (id) => Main.getAttrById(id),
  getResearchLvById: (type, level) => Main.getResearchLvById(type, level),
  getPaoLvDamage: (level) => Main.getPaoLvDamage(level),
  buffs: {
    light: buffsOf('cannon'),
    shadow: buffsOf('magic'),
    get factor() {
      const { ad, diamond, sign, onLine, add } = Global.achievementConfig.buff;
      return Global.vipBuff * ad * diamond * sign * onLine * add * (1 + decodeNum(PlayerInfo.userData.questBuff));
    },
  },
};
