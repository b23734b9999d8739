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

/** Tabs stand on the panel below them; the chosen one is yellow and taller. */
export class Tabs extends Node {
  chosen = 0;
  /** Answer false to refuse the change. */
  onChoose: (index: number) => unknown = () => true;
  readonly #tabs: { face: Sprite; label: Label; lock: Sprite }[];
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
      const lock = face.add(new Sprite('ui/lock'));
      lock.x = -options.width / 4;
      lock.active = false;
      onTap(face, () => this.choose(index), { pressed: () => {} });
      return { face, label, lock };
    });
    this.#draw();
  }

  #style(chosen: boolean) {
    const size = this.#options.size ?? 28;
    return chosen && this.#options.dark ? onPaper(size, COLOUR.chosenTab) : onColour(size);
  }

  choose(index: number): void {
    if (this.onChoose(index) === false) return;
    this.chosen = index;
    this.#draw();
  }

  /** Shows a choice that was made elsewhere. */
  mark(index: number): void {
    this.chosen = index;
    this.#draw();
  }

  caption(index: number, text: string): void {
    this.#tabs[index]!.label.text = text;
  }

  colour(index: number, colour: string): void {
    this.#tabs[index]!.label.colour = colour;
  }

  lock(index: number, locked: boolean): void {
    const { lock, label } = this.#tabs[index]!;
    lock.active = locked;
    label.x = locked ? 16 : 0;
    label.opacity = locked ? 150 : 255;
  }

  point(index: number, shown: boolean): void {
    showPoint(this.#tabs[index]!.face, shown);
  }

  /** A red light that comes and goes over a tab: it has no room left. */
  warn(index: number, on: boolean): void {
    const { face } = this.#tabs[index]!;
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

  /** Where a tab stands in the world, for pieces that fly to it. */
  placeOf(index: number) {
    return this.#tabs[index]!.face.toWorld();
  }

  #draw(): void {
    const kind = this.#options.dark ? 'ui/tab-dark' : 'ui/tab';
    this.#tabs.forEach(({ face, label }, index) => {
      const chosen = index === this.chosen;
      face.picture = chosen ? `${kind}-on` : kind;
      label.style = this.#style(chosen);
    });
  }
}
