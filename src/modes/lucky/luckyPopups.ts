/*
 * Builds two read-only popups for the lucky house: the prize list of a tab and the album of gods
 * and demons. The prize list takes its shares from `prizesFor`, the same source the draws use, and
 * adds a hint with the special rules. The album creates one set of cards and refills it when the
 * tab changes. Player data is read while a popup is being built, and nothing here changes it.
 */
import { rarestAfter } from '../../core/accountOdds.ts';
import { cannonId, FIRST_GOD } from '../../core/cannonKinds.ts';
import { percent } from '../../core/percent.ts';
import { itemConfig } from '../../data/items.ts';
import { FRAGMENTS_FOR_TEN, type LuckyPrize, SURE_CRYSTALS, TOKEN_LOCK } from '../../data/luckyHouse.ts';
import { skillDesc, skillName } from '../../data/skillTexts.ts';
import { channel } from '../../host/channel.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { COLOUR } from '../../ui/style.ts';
import { type Paragraphs, TextPopup } from '../../ui/textPopup.ts';
import { type LuckyTab, prizesFor } from './luckyDraws.ts';
import { godCard, godPlace, godsPopup, LUCKY_TABS } from './luckyLayout.ts';

/**
 * Returns the text about the first draws, which give no tokens. On channels where their number differs between
 * accounts, it tells how many are left for this player.
 */
function firstDrawsText(): string {
  if (!channel.hardForNewPlayers) return `最初的${TOKEN_LOCK.first}抽，以及`;
  const { xinwuBase } = PlayerInfo.userData;
  // A missing or zero counter gives an empty string, so the sentence then starts with the lock
  // that follows a token.
  return xinwuBase ? `接下来的${xinwuBase}抽，以及` : '';
}

function tokenHint(): string {
  const after = rarestAfter();
  return `十连抽必得1个深海之心。
信物只在十连抽里出现，一次最多1个。${firstDrawsText()}抽到信物后的${TOKEN_LOCK.again}抽，不会出现信物。${after ? `\n${after}，才会出现信物。` : ''}`;
}

const FRAGMENTS_TEXT = `技能碎片和科技碎片，机会各占一半。
已经拥有的技能和科技不会再抽到。
碎片集齐后，在对战的技能、科技页面合成。
十连抽多送1个，一共${FRAGMENTS_FOR_TEN}个碎片。`;

/**
 * These are functions so that `tokenHint` reads the player's counter at each opening, not once at
 * module load.
 */
const HINTS: Record<Exclude<LuckyTab, 'pvp'>, () => string> = {
  chengPao: tokenHint,
  choujiangquan: tokenHint,
  shenqi: () => `十连抽里，必有一次得到${SURE_CRYSTALS}个上古晶石。`,
};

function oddsLines(prizes: readonly LuckyPrize[]): string {
  // Dividing by the sum keeps the odds right when token shares are set to 0: of shares 1, 9 and 90
  // without the 1, the 9 becomes 9/99, about 9.09%.
  const whole = prizes.reduce((sum, { share }) => sum + share, 0);
  return prizes.map(({ id, num, share }) => `${itemConfig[id].name}×${num}　${percent(share / whole, 2)}`).join('\n');
}

function oddsOf(tab: LuckyTab): Paragraphs {
  const title = `【${LUCKY_TABS[tab].name}】奖励一览：`;
  // Fragments have no share table, and this early return also narrows `tab` for the two lookups
  // below.
  if (tab === 'pvp') return [[title, FRAGMENTS_TEXT]];
  return [
    [title, oddsLines(prizesFor(tab))],
    ['', HINTS[tab]()],
  ];
}

/** Opens the list of prizes with their odds and special rules. */
export function zhanbuOdds(tab: LuckyTab): GameWindow | undefined {
  return new TextPopup('奖励一览', oddsOf(tab));
}

const GODS_PER_TAB = 6;

/** Opens 神魔图鉴, the list of gods and demons that tokens can summon. */
export function zhanbuGods(): GameWindow | undefined {
  const { node, parts } = godsPopup();
  const cards = Array.from({ length: GODS_PER_TAB }, godCard);
  for (const [index, card] of cards.entries()) parts.cells.add(card.node).place(...godPlace(index));
  const show = (type: 1 | 2) => {
    for (const [index, card] of cards.entries()) {
      const id = cannonId(type, FIRST_GOD + index);
      // Every id from `FIRST_GOD` up to `GODS_PER_TAB - 1` above it needs an entry for both types,
      // or reading `skill` throws.
      const cannon = Main.getAttrById(id)!;
      const skill = Number(cannon.skill);
      card.parts.cannon.showKind(id);
      card.parts.name.text = cannon.name;
      card.parts.skillName.text = `${skillName(skill)}：`;
      card.parts.skill.text = skillDesc(skill, false, COLOUR.emphasis);
    }
  };
  node.tabs!.onChoose = (tab) => show(tab === 0 ? 1 : 2);
  show(1);
  return node;
}
