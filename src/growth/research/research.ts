import { idOf } from '../../core/kinds.ts';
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
import { type Above, KindRow } from './kindRow.ts';
import { LevelUpEffects } from './levelUpEffects.ts';
import { BAR, LIST_TOP, type ResearchParts, researchLayout } from './pageLayout.ts';
import { ROW } from './rowLayout.ts';
import { starCannonList } from './starCannons.ts';
import { TechnologyRow } from './technologyRow.ts';
import { Tips } from './tips.ts';

/** Tab indices. The tabs before them, 0 and 1, list light and shadow cannons. */
const STARS = 2;
const TECHNOLOGIES = 3;
/** Number of ordinary cannons of each type. */
const KINDS = 12;
const TYPES = [1, 2] as const;

type Row = KindRow | TechnologyRow;

/** The content of a tab. `fill` updates it from the save. */
interface List {
  node: Node;
  fill(): void;
}

/** Returns the cannons that the player has owned so far, followed by the next one, which is shown as locked. */
function listedKinds(type: 1 | 2): number[] {
  const known = PlayerInfo.researchData[`research${type}`].map(({ id }) => id);
  for (let id = idOf(type, 1); id <= idOf(type, KINDS); id++) if (!known.includes(id)) return [...known, id];
  return known;
}

/** The pay edition hides technology 0, a longer automatic merging: there it has no time limit. */
const listedTechnologies = (): number[] => [...researchType.keys()].filter((id) => id > 0 || !Global.payGame);

function ownedKinds(): number {
  const { research1, research2, research3 } = PlayerInfo.researchData;
  return research1.length + research2.length + research3.length;
}

/** The research page: tabs with ordinary cannons, star cannons and technologies. */
export class Research extends Node {
  readonly #parts: ResearchParts;
  readonly #above: Above = { cheers: new LevelUpEffects('cheers'), tips: new Tips() };
  #tab = 0;
  #height = 0;
  #list: List | undefined;

  constructor() {
    super('research');
    const { node, parts } = researchLayout();
    this.#parts = parts;
    this.add(node);
    parts.popupNode.add(this.#above.cheers);
    parts.popupNode.add(this.#above.tips);
    parts.tabs.onChoose = (tab) => this.#turn(tab);
    onTap(parts.fast, () => Main.open('fastLvUp', this.#type));
    for (const type of TYPES) {
      const button = parts[`medal${type}`];
      button.tapped = () => this.#above.tips.medal(button, medalOf(type));
    }
    watchRecords(
      this,
      () => PlayerInfo.revision,
      () => this.#drawMedals(),
    );
    // Automatic merging can produce new cannons while the page is open.
    watchRecords(this, ownedKinds, () => this.#list!.fill());
    eachTick(this, () => {
      if (this.#height !== Main.node.height) this.#arrange();
    });
    this.#arrange();
    this.#riseIn();
  }

  protected override awakened(live: boolean): void {
    if (live) this.#list?.fill();
    else this.#above.tips.active = false;
  }

  get #type(): 1 | 2 {
    return this.#tab === 1 ? 2 : 1;
  }

  #turn(tab: number): void {
    if (tab === this.#tab) return;
    this.#tab = tab;
    this.#arrange();
  }

  #arrange(): void {
    const { topNode, panel, medalNode, listNode } = this.#parts;
    const { height } = Main.node;
    this.#height = height;
    topNode.y = height / 2 - Global.topDis;
    panel.height = height;
    medalNode.active = this.#tab < STARS;
    this.#drawMedals();
    this.#list?.node.destroy();
    this.#list = this.#makeList(medalNode.active ? LIST_TOP.medals : LIST_TOP.plain);
    listNode.add(this.#list.node);
    this.#list.fill();
  }

  #makeList(top: number): List {
    const height = this.#height - Global.topDis - top - BAR - host.system.bottomInset(this.#height);
    if (this.#tab === STARS) {
      const list = starCannonList(height);
      list.node.y = -top;
      return list;
    }
    const technologies = this.#tab === TECHNOLOGIES;
    const RowKind = technologies ? TechnologyRow : KindRow;
    const node = new ScrollList<number, Row>({
      width: 730,
      height,
      rowHeight: ROW.height,
      gap: ROW.gap,
      make: () => new RowKind(this.#above),
      fill: (row, id) => row.show(id),
    });
    node.y = -top - height / 2;
    // Don't scroll while the player holds an upgrade button.
    const { claim } = node.touch!;
    node.touch!.claim = (touch, holder) => !this.#above.cheers.lively && claim!(touch, holder);
    return {
      node,
      fill: () => {
        node.items = technologies ? listedTechnologies() : listedKinds(this.#type);
      },
    };
  }

  #drawMedals(): void {
    const { medalNode, fast, fastLevel } = this.#parts;
    if (!medalNode.active) return;
    for (const type of TYPES) {
      const { name, level, share } = medalOf(type);
      this.#parts[`medal${type}`].show(type, name, level, share);
    }
    const { level, full } = medalOf(this.#type);
    fast.active = level > 0 && !full;
    fastLevel.text = `当前等级${level}`;
    medalNode.x = fast.active ? 0 : -(this.#parts.medal1.x + this.#parts.medal2.x) / 2;
  }

  /** Lets the rows slide in from below, one after the other. */
  #riseIn(): void {
    const rows = this.#list!.node.find('content')!.children;
    for (const [at, row] of rows.entries()) {
      for (const face of row.children) {
        face.y = -90;
        face.opacity = 0;
        tween(face)
          .wait(0.03 * at)
          .to(0.2, { y: 0, opacity: 255 }, 'quadOut')
          .start();
      }
    }
  }
}
