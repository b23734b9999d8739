import { cannonId } from '../../core/cannonKinds.ts';
import { researchType } from '../../data/technologies.ts';
import { eachTick } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { tween } from '../../engine/tween.ts';
import { host } from '../../host/index.ts';
import { Global, Main, PlayerInfo } from '../../singletons.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { medalOf } from '../medals.ts';
import { CannonRow, type Overlays } from './cannonRow.ts';
import { LevelUpEffects } from './levelUpEffects.ts';
import { LIST_TOP, NAVIGATION_HEIGHT, type ResearchParts, researchLayout } from './researchLayout.ts';
import { ROW } from './rowLayout.ts';
import { starCannonList } from './starCannonList.ts';
import { TechnologyRow } from './technologyRow.ts';
import { Tooltips } from './tooltips.ts';

/** Tab indices. The tabs before them, 0 and 1, list light and shadow cannons. */
const STAR_CANNONS = 2;
const TECHNOLOGIES = 3;
/** Number of ordinary cannons of each type. */
const CANNONS_PER_TYPE = 12;
const TYPES = [1, 2] as const;

type Row = CannonRow | TechnologyRow;

/** The content of a tab. */
interface TabContent {
  node: Node;
  /** Updates the list from the save. */
  update(): void;
}

/** Returns the cannons that the player has owned so far, followed by the next one, which is shown as locked. */
function listedCannons(type: 1 | 2): number[] {
  const owned = PlayerInfo.researchData[`research${type}`].map(({ id }) => id);
  const all = Array.from({ length: CANNONS_PER_TYPE }, (_, index) => cannonId(type, index + 1));
  const next = all.find((id) => !owned.includes(id));
  return next === undefined ? owned : [...owned, next];
}

/** The pay edition hides technology 0, which extends automatic merging: there, merging has no time limit. */
const listedTechnologies = (): number[] => [...researchType.keys()].filter((id) => id > 0 || !Global.payGame);

function countOwnedKinds(): number {
  const { research1, research2, research3 } = PlayerInfo.researchData;
  return research1.length + research2.length + research3.length;
}

/** The research page: tabs with ordinary cannons, star cannons and technologies. */
export class Research extends Node {
  readonly #parts: ResearchParts;
  readonly #overlays: Overlays = { levelUpEffects: new LevelUpEffects(), tooltips: new Tooltips() };
  #tab = 0;
  #height = 0;
  #content: TabContent | undefined;

  constructor() {
    super('research');
    const { node, parts } = researchLayout();
    this.#parts = parts;
    this.add(node);
    parts.popupNode.add(this.#overlays.levelUpEffects);
    parts.popupNode.add(this.#overlays.tooltips);
    parts.tabs.onChoose = (tab) => this.#openTab(tab);
    onTap(parts.fast, () => Main.open('fastLvUp', this.#type));
    for (const type of TYPES) {
      const button = parts[`medal${type}`];
      button.tapped = () => this.#overlays.tooltips.showMedal(button, medalOf(type));
    }
    watchRecords(
      this,
      () => PlayerInfo.revision,
      () => this.#updateMedals(),
    );
    // Automatic merging can produce new cannons while the page is open.
    watchRecords(this, countOwnedKinds, () => this.#content!.update());
    eachTick(this, () => {
      if (this.#height !== Main.node.height) this.#rebuild();
    });
    this.#rebuild();
    this.#slideInRows();
  }

  protected override liveChanged(live: boolean): void {
    if (live) this.#content?.update();
    else this.#overlays.tooltips.active = false;
  }

  get #type(): 1 | 2 {
    return this.#tab === 1 ? 2 : 1;
  }

  #openTab(tab: number): void {
    if (tab === this.#tab) return;
    this.#tab = tab;
    this.#rebuild();
  }

  /** Creates the list of the current tab and fits it to the screen. */
  #rebuild(): void {
    const { topNode, panel, medalNode, listNode } = this.#parts;
    const { height } = Main.node;
    this.#height = height;
    topNode.y = height / 2 - Global.topDis;
    panel.height = height;
    medalNode.active = this.#tab < STAR_CANNONS;
    this.#updateMedals();
    this.#content?.node.destroy();
    this.#content = this.#createContent(medalNode.active ? LIST_TOP.medals : LIST_TOP.plain);
    listNode.add(this.#content.node);
    this.#content.update();
  }

  #createContent(top: number): TabContent {
    const height = this.#height - Global.topDis - top - NAVIGATION_HEIGHT - host.system.bottomInset(this.#height);
    if (this.#tab === STAR_CANNONS) {
      const list = starCannonList(height);
      list.node.y = -top;
      return list;
    }
    const technologies = this.#tab === TECHNOLOGIES;
    const RowClass = technologies ? TechnologyRow : CannonRow;
    const node = new ScrollList<number, Row>({
      width: 730,
      height,
      rowHeight: ROW.height,
      gap: ROW.gap,
      make: () => new RowClass(this.#overlays),
      fill: (row, id) => row.show(id),
    });
    node.y = -top - height / 2;
    // Don't scroll while the player holds an upgrade button.
    const { claim } = node.touch!;
    node.touch!.claim = (touch, holder) => !this.#overlays.levelUpEffects.playedRecently && claim!(touch, holder);
    return {
      node,
      update: () => {
        node.items = technologies ? listedTechnologies() : listedCannons(this.#type);
      },
    };
  }

  #updateMedals(): void {
    const { medalNode, fast, fastLevel } = this.#parts;
    if (!medalNode.active) return;
    for (const type of TYPES) {
      const { name, level, share } = medalOf(type);
      this.#parts[`medal${type}`].show(type, name, level, share);
    }
    const { level, isMaxLevel } = medalOf(this.#type);
    fast.active = level > 0 && !isMaxLevel;
    fastLevel.text = `当前等级${level}`;
    medalNode.x = fast.active ? 0 : -(this.#parts.medal1.x + this.#parts.medal2.x) / 2;
  }

  /** Animates the rows: they slide in from below, one after the other. */
  #slideInRows(): void {
    const rows = this.#content!.node.find('content')!.children;
    for (const [index, row] of rows.entries()) {
      // Move the children, because the list places the rows themselves.
      for (const child of row.children) {
        child.y = -90;
        child.opacity = 0;
        tween(child)
          .wait(0.03 * index)
          .to(0.2, { y: 0, opacity: 255 }, 'quadOut')
          .start();
      }
    }
  }
}
