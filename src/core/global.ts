import type { GlobalState } from '../contracts/global.ts';
import * as battlePass from '../data/battlePass.ts';
import { mapBgColor, stageTopColor } from '../data/fields.ts';
import * as questGoals from '../data/quests.ts';
import * as stages from '../data/stages.ts';
import * as towers from '../data/towers.ts';
import * as bag from './bag.ts';
import * as cannonRules from './cannonRules.ts';
import * as connection from './connection.ts';
import * as crystals from './crystals.ts';
import * as durations from './durations.ts';
import * as economy from './economy.ts';
import * as eventConditions from './eventConditions.ts';
import { startState } from './globalState.ts';
import * as growth from './growth.ts';
import * as monthCards from './monthCards.ts';
import * as petEquipment from './petEquipment.ts';
import * as popupActs from './popupActs.ts';
import * as purchases from './purchases.ts';
import * as quests from './quests.ts';
import * as values from './values.ts';

/** All exports of these files become members of `Global`, for code outside the game. The game itself imports them. */
const members = {
  ...battlePass,
  mapBgColor,
  stageTopColor,
  ...questGoals,
  ...stages,
  ...towers,
  ...bag,
  ...cannonRules,
  ...connection,
  ...crystals,
  ...durations,
  ...economy,
  ...eventConditions,
  ...growth,
  ...monthCards,
  ...petEquipment,
  ...popupActs,
  ...purchases,
  ...quests,
  ...values,
};

/** The shared utility singleton: changing state and helper functions. */
export type GlobalApi = GlobalState & typeof members;

export const createGlobal = (): GlobalApi => ({ ...startState(), ...members });
