import type { Node } from '../engine/node.ts';

/** What the game teaches, one at a time. */
export type Lesson =
  | 'firstGame'
  | 'formation'
  | 'research'
  | 'rainbow'
  | 'rank'
  | 'doubleDamage'
  | 'doubleSpeed'
  | 'runes'
  | 'challenge'
  | 'trials'
  | 'match';

/** What a lesson can ask the player to do. */
export type Op =
  | 'mapMove'
  | 'mapCompose'
  | 'add'
  | 'compose'
  | 'lvUp'
  | 'medal'
  | 'chooseResearch'
  | 'toBack'
  | 'editeMove'
  | 'editeSave'
  | 'clickRainBow'
  | 'clickDoubleDamage'
  | 'clickDoubleSpeed'
  | 'clickGetRankMoney'
  | 'clickStartGetRankMoney'
  | 'clickStoneBox'
  | 'clickOneStone'
  | 'clickBox'
  | 'clickGet'
  | 'clickStonePlate'
  | 'clickLvUpStone'
  | 'clickLvUp'
  | 'clickDoLvUp'
  | 'closeStoneLvUp'
  | 'clickStoneSave'
  | 'clickTiaozhanBtn1'
  | 'clickTiaozhanBtn2'
  | 'clickTiaozhanBtn3'
  | 'clickTiaozhanBtn5'
  | 'pvpEnter'
  | 'clicPvpBtn0'
  | 'clicPvpBtn1'
  | 'clicPvpBtn2'
  | 'clicPvpBtn3'
  | 'clicPvpBtn4'
  | 'clicPvpBtn5'
  | 'clicPvpBtn6'
  | 'clicPvpBtn7'
  | 'clicPvpBtn8'
  | 'pvpEditMapBtn1'
  | 'pvpEditMapBtn2';

/** The tutorial. */
export interface GuideApi {
  /** Active while it teaches something or points at something new: what comes by itself waits. */
  readonly node: Node;
  readonly lesson: Lesson | undefined;
  /** What the player is asked to do at the moment. */
  readonly op: Op | undefined;
  /** Ends any other. */
  start(lesson: Lesson): void;
  /** The player has done something. Whoever owns the control reports it, asked for or not. */
  did(op: Op): void;
}
