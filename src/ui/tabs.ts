import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { tween } from '../engine/tween.ts';
import { showPoint } from './redPoint.ts';
import { COLOUR, onColour, onPaper } from './style.ts';
import { onTap } from './tap.ts';

export interface TabsOptions {
  width: number;
  height: number;
  step: number;
  /** On the dark ground of full pages instead of a popup's paper. */
  dark?: boolean;
  size?: number;
}

/** Where the name stands: alone, beside a count, beside a lock. */
const NAME_X = { alone: 0, counted: -32, locked: 20 };
const COUNT = { x: 37, smaller: 2, fit: 74 };
const LOWER = -3;

interface Tab {
  face: Sprite;
  label: Label;
  count: Label;
  lock: Sprite;
}

const placeName = ({ label, count, lock }: Tab): void => {
  label.x = NAME_X[lock.active ? 'locked' : count.text ? 'counted' : 'alone'];
};

/** Tabs stand on the panel below them; the chosen one is yellow and taller. */
export class Tabs extends Node {
  chosen = 0;
  /** Answer false to refuse the change. */
  onChoose: (index: number) => unknown = () => true;
  readonly #tabs: readonly Tab[];
  readonly #options: TabsOptions;

  constructor(captions: readonly string[], options: TabsOptions) {
    super();
    this.#options = options;
    this.#tabs = captions.map((caption, index) => {
      const face = this.add(new Sprite());
      face.width = options.width;
      face.height = options.height;
      face.x = (index - (captions.length - 1) / 2) * options.step;
      const label = face.add(new Label(caption, this.#style(false), { fit: options.width - 20 }));
      const count = face.add(new Label('', this.#style(false, COUNT.smaller), { fit: COUNT.fit }));
      count.x = COUNT.x;
      const lock = face.add(new Sprite('ui/lock'));
      lock.x = -options.width / 5;
      lock.active = false;
      // The panel covers the lower edge of dark tabs.
      for (const part of [label, count, lock]) part.y = options.dark ? LOWER : 0;
      onTap(face, () => this.choose(index), { pressed: () => {} });
      return { face, label, count, lock };
    });
    this.#draw();
  }

  #style(chosen: boolean, smaller = 0) {
    const size = (this.#options.size ?? 28) - smaller;
    return chosen && this.#options.dark ? onPaper(size, COLOUR.chosenTab) : onColour(size);
  }

  choose(index: number): void {
    if (this.onChoose(index) !== false) this.mark(index);
  }

  /** Shows a choice that was made elsewhere. */
  mark(index: number): void {
    this.chosen = index;
    this.#draw();
  }

  /** How much a tab holds, beside its name. */
  count(index: number, text: string): void {
    const tab = this.#tabs[index];
    tab.count.text = text;
    placeName(tab);
  }

  lock(index: number, locked: boolean): void {
    const tab = this.#tabs[index];
    tab.lock.active = locked;
    tab.label.opacity = locked ? 150 : 255;
    placeName(tab);
  }

  point(index: number, shown: boolean): void {
    showPoint(this.#tabs[index].face, shown);
  }

  /** A red light that comes and goes over a tab: it has no room left. */
  warn(index: number, on: boolean): void {
    const { face } = this.#tabs[index];
    if (on === (face.look === 'lit')) return;
    face.look = on ? 'lit' : 'normal';
    const light = face.glow;
    if (!light) return;
    light.width = face.width;
    light.height = face.height;
    light.tint = 0xff3b30;
    light.opacity = 0;
    tween(light).to(0.2, { opacity: 150 }).wait(0.3).to(0.2, { opacity: 0 }).wait(0.3).repeat().start();
  }

  #draw(): void {
    const kind = this.#options.dark ? 'ui/tab-dark' : 'ui/tab';
    this.#tabs.forEach(({ face, label, count }, index) => {
      const chosen = index === this.chosen;
      face.picture = chosen ? `${kind}-on` : kind;
      label.style = this.#style(chosen);
      count.style = this.#style(chosen, COUNT.smaller);
    });
  }
}
