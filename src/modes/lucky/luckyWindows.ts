/*
 * Builds two popups: a text window with the prizes and odds of one tab, and a gallery of six gods
 * with two tabs. Names, amounts and percentages in the first come from the prize table, while the
 * rules below them are fixed sentences with constants filled in. The gallery creates its cards
 * once and rewrites the same cards whenever a tab is chosen.
 */
import { FIRST_GOD, idOf } from '../../core/kinds.ts';
import { itemConfig } from '../../data/items.ts';
import { FRAGMENTS_FOR_TEN, type LuckyPrize, luckyPrizes, SURE_CRYSTALS, TOKEN_LOCK } from '../../data/luckyHouse.ts';
import { skillDesc, skillName } from '../../data/skillTexts.ts';
import { Main } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { type Paragraphs, TextView } from '../../ui/textView.ts';
import { WARM } from '../../ui/tones.ts';
import type { LuckyTab } from './draws.ts';
import { godCard, godPlace, godsPopup, LUCKY_TABS } from './luckyLayout.ts';

const TEN_TOKENS = `十连抽必得1个深海之心。
信物只在十连抽里出现，一次最多1个。最初的${TOKEN_LOCK.first}抽，以及抽到信物后的${TOKEN_LOCK.again}抽，不会出现信物。`;

const FRAGMENTS = `技能碎片和科技碎片，机会各占一半。
已经拥有的技能和科技不会再抽到。
碎片集齐后，在对战的技能、科技页面合成。
十连抽多送1个，一共${FRAGMENTS_FOR_TEN}个碎片。`;

/**
 * `oddsOf` returns for pvp before it reads this table, so pvp needs no entry, but a new tab
 * doesn't compile without one.
 */
const HINTS: Record<Exclude<LuckyTab, 'pvp'>, string> = {
  chengPao: TEN_TOKENS,
  choujiangquan: TEN_TOKENS,
  shenqi: `十连抽里，必有一次得到${SURE_CRYSTALS}个上古晶石。`,
};

/**
 * The share is printed as it stands, so the table must hold 5 for 5%, not 0.05.
 */
const oddsLine = ({ id, num, share }: LuckyPrize): string => `${itemConfig[id].name}×${num}　${share}%`;

function oddsOf(tab: LuckyTab): Paragraphs {
  const title = `【${LUCKY_TABS[tab].name}】奖励一览：`;
  if (tab === 'pvp') return [[title, FRAGMENTS]];
  return [
    [title, luckyPrizes[tab].map(oddsLine).join('\n')],
    ['', HINTS[tab]],
  ];
}

/** What may come out, how often, and what the house holds back. */
export function zhanbuOdds(tab: LuckyTab): GameWindow | undefined {
  return new TextView('奖励一览', oddsOf(tab));
}

const GODS = 6;

/** 神魔图鉴: whom the tokens may call. */
export function zhanbuGods(): GameWindow | undefined {
  const { node, parts } = godsPopup();
  const cards = Array.from({ length: GODS }, (_, at) => {
    const card = godCard();
    parts.cells.add(card.node).place(...godPlace(at));
    return card.parts;
  });
  const show = (type: 1 | 2) => {
    cards.forEach(({ cannon, name, skillName: title, skill }, at) => {
      // Kinds must be consecutive: card 0 shows `FIRST_GOD` and card 5 shows `FIRST_GOD + 5`.
      const id = idOf(type, FIRST_GOD + at);
      const row = Main.getAttrById(id)!;
      cannon.showKind(id);
      name.text = row.name;
      title.text = `${skillName(Number(row.skill))}：`;
      skill.text = skillDesc(Number(row.skill), false, WARM);
    });
  };
  // Tabs count from 0 but types from 1.
  node.tabs!.onChoose = (tab) => show(tab === 0 ? 1 : 2);
  show(1);
  return node;
}
