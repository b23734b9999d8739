/*
 * Builds the popups around one star cannon: help, attributes, the picker for upgrade materials and
 * the hall for ancient books. The picker collects its selection in a closure and only its OK
 * button passes it to the caller, so nothing here consumes a cannon. The book hall changes records
 * through `orbs.ts` and leaves redrawing to a watcher on `PlayerInfo.revision`. Cannons are
 * identified by their record in the save, so callers must pass that object and not a copy.
 */
import { NumMath } from '../../core/numMath.ts';
import { percent } from '../../core/percent.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { bookConfig } from '../../data/items.ts';
import { boxsMap, GameAudio, Main, PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { COLOUR } from '../../ui/style.ts';
import { type Paragraphs, TextPopup } from '../../ui/textPopup.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { attributesLayout } from './attributesLayout.ts';
import { bookHallLayout } from './bookHallLayout.ts';
import { type Material, materialPickerLayout } from './materialPickerLayout.ts';
import { booksFor, heldBooks, MAX_ORB_LEVEL, orbOf, orbPicture, resetOrb, useBooks } from './orbs.ts';
import { cannonWith, type StarCannon } from './starCannons.ts';
import { talentOf } from './talentAndPedestal.ts';

/**
 * The headings name the star being reached, while `materialsFor` and `scrollsFor` take the current
 * one. The range 6 to 8 thus means upgrades from 5, 6 and 7 stars, which cost 1, 2 and 4 scrolls.
 * Keep these texts in step with the tables in `stars.ts`.
 */
const HELP: Paragraphs = [
  ['1至5星', '消耗一台同种同星的炮台，在战斗页面拖动合成也能升星。'],
  ['6至8星', '消耗指定的炮台和少量突破卷轴，主技能随之提升。'],
  ['9至13星', '消耗更多炮台和突破卷轴。9星解锁法球，更多功能敬请期待。'],
  ['返还', '材料炮台的升级金币、装备和古书残卷全部返还，天赋和底座不返还。'],
  ['铸造房', '6星起，炮台不能再重铸或回收。'],
];

export function starCannonHelp(): GameWindow | undefined {
  return new TextPopup('系统说明', HELP);
}

/** Opens the popup with all attributes of a star cannon. */
export function starCannonAttr(detail: StarCannonRecord): GameWindow | undefined {
  const cannon = cannonWith(detail);
  // The record may have left the field and the grid by now; then no window opens.
  if (!cannon) return undefined;
  const { node, parts } = attributesLayout();
  const stats = boxsMap.getPaoStats(cannon);
  parts.damage.text = `伤害：${NumMath.numToString(stats.damage)}`;
  // Rounds to two decimals: 2.456 becomes 245.6, then 246, and is shown as 2.46.
  parts.range.text = `范围：${Math.round(100 * stats.range_ge) / 100}格`;
  parts.interval.text = `攻击间隔：${Math.round((100 * stats.interval) / 60) / 100}秒`;
  parts.critRate.text = `暴击率：${percent(stats.critRate, 2)}`;
  parts.critDamage.text = `暴击伤害：${percent(stats.critical, 2)}`;
  // This stat and the next may be absent, which counts as 0%.
  parts.noDodge.text = `无视躲避：${percent(stats.mingzhong ?? 0, 2)}`;
  parts.noImmunity.text = `无视免疫：${percent(stats.chuantou ?? 0, 2)}`;
  return node;
}

/** A request to select `count` of these cannons as materials for a star upgrade. */
interface MaterialChoice {
  cannons: readonly StarCannon[];
  count: number;
  /**
   * The selection from before the popup opened. It is copied, so picking here doesn't change the
   * caller's array.
   */
  chosen: readonly StarCannonRecord[];
  choose(picked: readonly StarCannonRecord[]): void;
}

const isOnField = ({ i }: StarCannonRecord): boolean => boxsMap.getPaoById(i) !== undefined;

/** Returns a warning for cannons that the player may not want to lose: in battle, or with an upgraded talent. */
function lossWarning(detail: StarCannonRecord): string {
  // Talent levels start at 1, so only a higher one has cost gem shards, which aren't refunded.
  const hasTalent = talentOf(detail) > 1;
  if (isOnField(detail)) return `该炮台为战场炮台${hasTalent ? '\n且升级过天赋' : ''}`;
  return hasTalent ? '该炮台升级过天赋' : '';
}

/** Opens the popup for selecting the materials of a star upgrade. */
export function starMaterials({ cannons, count, chosen, choose }: MaterialChoice): GameWindow | undefined {
  /** In the order of selection: if there are too many, the earliest one is dropped. */
  let picked = [...chosen];
  const { node, parts } = materialPickerLayout(toggle);
  // Weakest first, and at equal level the cannons off the field come before those on it. Sorting a
  // copy spares the caller's array, and sorting only once keeps rows in place while the player
  // taps.
  const sorted = [...cannons].sort(
    (a, b) => a.strength - b.strength || Number(isOnField(a.d)) - Number(isOnField(b.d)),
  );

  function show(): void {
    parts.list.items = sorted.map((cannon) => ({ ...cannon, chosen: picked.includes(cannon.d) }));
    parts.count.text = `已选择${picked.length}/${count}`;
    // An earlier selection also enables the button, so that the player can deselect everything and
    // confirm the empty result.
    parts.ok.enabled = picked.length + chosen.length > 0;
  }

  function pick(detail: StarCannonRecord): void {
    // With a count of 2 and A and B picked, picking C leaves B and C.
    picked = [...picked, detail].slice(-count);
    show();
  }

  function toggle({ d, chosen: wasPicked }: Material): void {
    const detail = d!;
    const warning = lossWarning(detail);
    // Deselecting risks nothing, so it skips the warning.
    if (wasPicked) {
      picked = picked.filter((other) => other !== detail);
      show();
    } else if (warning) {
      Main.open('yesOrNo', {
        title: '提示',
        text: `${warning}\n确认选择作为材料吗？`,
        yes: '确认',
        onYes: () => pick(detail),
      });
    } else pick(detail);
  }

  parts.ok.tapped = () => node.close(() => choose(picked));
  show();
  return node;
}

/** Opens the popup in which ancient books become an orb. */
export function bookHall(detail: StarCannonRecord): GameWindow | undefined {
  const { node, parts } = bookHallLayout();
  /** The selected kind of book. */
  let kind = orbOf(detail)?.id ?? 0;

  /** Updates the texts about the selected books: what they do, and how many the player needs. */
  function showSelected(): void {
    const { name, desc } = bookConfig[kind];
    parts.desc.text = `<color=${COLOUR.emphasis}>古书残卷·${name}</color>：${desc}`;
    const orb = orbOf(detail);
    const price = booksFor(detail, kind);
    const canPay = heldBooks(kind) >= price;
    // The limit concerns only the orb's own kind of book; an orb at its maximum can still be
    // replaced by another kind.
    const isMaxLevel = orb?.id === kind && orb.lv >= MAX_ORB_LEVEL;
    parts.use.enabled = canPay && !isMaxLevel;
    if (!orb) {
      parts.need.text = '学习后将获得相应的法球';
      parts.use.text = '立即学习';
    } else if (orb.id !== kind) {
      parts.need.text = '替换法球将会返回所有残卷';
      parts.use.text = '替换法球';
    } else {
      parts.need.text = isMaxLevel ? '该法球已满级' : `升级需要${price}本残卷`;
      // At the maximum level the label doesn't complain about missing books, as none are needed.
      parts.use.text = canPay || isMaxLevel ? '升级法球' : '残卷不足';
    }
  }

  function show(): void {
    const orb = orbOf(detail);
    parts.ball.picture = orbPicture(orb?.id ?? 0);
    parts.beast.picture = orb ? `hall/beast-${orb.id}` : '';
    parts.orbName.text = orb ? `法球·${bookConfig[orb.id].name}` : '暂无法球';
    parts.orbLevel.text = `等级${orb?.lv ?? 0}`;
    parts.reset.active = orb !== undefined;
    // A book's position in the row is also its kind, the key for `bookConfig` and `heldBooks`.
    parts.books.forEach((book, index) => {
      book.held = heldBooks(index);
      book.chosen = index === kind;
    });
    showSelected();
  }

  parts.books.forEach((book, index) => {
    book.tapped = () => {
      kind = index;
      show();
    };
  });
  parts.use.tapped = () => {
    const action = useBooks(detail, kind);
    // Without a result there is nothing to celebrate; otherwise the result is the verb that begins
    // the tip.
    if (!action) return;
    GameAudio?.playEff('shengxing');
    tip(`${action}成功`);
  };
  parts.reset.tapped = () => {
    if (!orbOf(detail)) {
      tip('该炮台未拥有法球');
      return;
    }
    Main.open('yesOrNo', {
      title: '提示',
      text: '是否重置法球\n重置后将返还全部残卷',
      yes: '重置',
      onYes: () => resetOrb(detail) && tip('重置成功'),
    });
  };
  watchRecords(node, () => PlayerInfo.revision, show);
  return node;
}
