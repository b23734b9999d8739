import { lockedText } from '../../core/features.ts';
import { hasMatchesRedDot } from '../../core/matchRewards.ts';
import type { GridRecord } from '../../core/records.ts';
import { resManager } from '../../core/resManager.ts';
import { tip } from '../../core/tip.ts';
import { FEATURES, type FeatureName, openingText } from '../../data/features.ts';
import { Component } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import type { Stage } from '../../engine/stage.ts';
import { tween } from '../../engine/tween.ts';
import { Main, PlayerInfo, publish, Stone } from '../../singletons.ts';
import { screenAreaOf } from '../../ui/fullScreenWindow.ts';
import { bindRedDot, watchRecords } from '../../ui/watchRecords.ts';
import { hasBountyRedDot } from '../bounty/bountyRules.ts';
import { arrangeTrials, type TrialsParts, trialsLayout } from './trialsPageLayout.ts';
import { freeTries } from './tries.ts';

/** The reason why an entry is locked: a short text for its card, and the message after a tap. */
interface Requirement {
  shortText: string;
  message: string;
}

/** Locks an entry until the player has unlocked a feature. */
function requireFeature(feature: FeatureName, message: string): Requirement | undefined {
  const shortText = lockedText(feature);
  return shortText === undefined ? undefined : { shortText, message };
}

/** Locks an entry for players without a star cannon. */
function requireStarCannon(message: string): Requirement | undefined {
  const { mapBox, haveBoxType1, haveBoxType2 } = PlayerInfo.boxData;
  const isStar = ({ d }: GridRecord) => d !== undefined;
  const isOnMap = mapBox.some(({ type, d }) => type !== 3 && d);
  if (isOnMap || haveBoxType1.some(isStar) || haveBoxType2.some(isStar)) return undefined;
  return { shortText: '需要星级炮', message };
}

/** A feature that opens from this page. */
interface Entry {
  lock(): Requirement | undefined;
  open(): void;
  /** Number of free tries left today. */
  freeTries?(): number;
  /** Returns whether there is something else to do. */
  hasRedDot?(): boolean;
}

const ENTRIES: Readonly<Record<'runes' | 'pvp' | 'slt' | 'xuanshang' | 'mowang', Entry>> = {
  runes: {
    lock: () => requireFeature('runes', `符文系统在${FEATURES.runes.from}关解锁`),
    open: () => Main.open('stoneNode'),
    hasRedDot: () => Stone!.hasFittingRune(),
  },
  pvp: {
    lock: () => requireFeature('matches', `对战模式在${openingText('matches')}`),
    open: () => Main.open('pvpWindow'),
    hasRedDot: hasMatchesRedDot,
  },
  slt: {
    lock: () => requireStarCannon('必须拥有星级炮才能挑战'),
    open: () => Main.open('sltWindow', 'slt'),
    freeTries: () => freeTries('slt'),
  },
  xuanshang: {
    lock: () => requireStarCannon('必须拥有星级炮才能进入'),
    open: () => Main.open('xuanshang'),
    hasRedDot: hasBountyRedDot,
  },
  mowang: {
    lock: () =>
      requireFeature('demonKing', `主线达到${FEATURES.demonKing.from}关后才能挑战`) ??
      requireStarCannon('必须拥有星级炮才能挑战'),
    open: () => Main.open('sltWindow', 'mowang'),
    freeTries: () => freeTries('mowang'),
  },
};

const freeTriesOf = ({ lock, freeTries }: Entry): number => (lock() ? 0 : (freeTries?.() ?? 0));

const needsRedDot = (entry: Entry): boolean =>
  !entry.lock() && (freeTriesOf(entry) > 0 || entry.hasRedDot?.() === true);

function connectCards(parts: TrialsParts): void {
  for (const [name, entry] of Object.entries(ENTRIES) as [keyof typeof ENTRIES, Entry][]) {
    const { lock, open } = entry;
    const card = parts[name];
    card.tapped = () => {
      const requirement = lock();
      if (requirement) tip(requirement.message);
      else open();
    };
    watchRecords(
      card,
      () => lock()?.shortText ?? '',
      (requirement) => {
        card.requirement = requirement;
        card.locked = requirement !== '';
      },
    );
    watchRecords(
      card,
      () => freeTriesOf(entry),
      (left) => {
        card.freeTries = left > 0 ? `剩余${left}次免费` : '';
      },
    );
    bindRedDot(card, () => needsRedDot(entry));
  }
}

class TrialsPage extends Component {
  readonly #stage: Stage;

  constructor(stage: Stage) {
    super();
    this.#stage = stage;
  }

  /**
   * Creates the content when the page is first shown. It doesn't wait for the pictures: the texts are readable without
   * them.
   */
  protected override load(): void {
    resManager.loadRes('modes');
    const { node, parts } = trialsLayout();
    const arrange = () => arrangeTrials(parts, screenAreaOf(this.#stage));
    arrange();
    this.#stage.onResize(node, arrange);
    connectCards(parts);
    parts.entries.children.forEach((card, index) => {
      card.x = screenAreaOf(this.#stage).width;
      tween(card)
        .wait(0.05 * index)
        .to(0.24, { x: 0 }, 'backOut')
        .start();
    });
    this.node.add(node);
  }
}

/** Creates the page that leads to the runes and the side modes. */
export function trialsPage(stage: Stage): Node {
  const page = new Node('trialsPage');
  page.active = false;
  page.addComponent(new TrialsPage(stage));
  publish('Trials', { hasRedDot: () => Object.values(ENTRIES).some(needsRedDot) });
  return page;
}
