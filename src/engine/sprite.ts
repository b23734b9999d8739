import type { Container, NineSliceSprite, Sprite as PixiSprite } from 'pixi.js';
import { type Frame, frameOf, sizeOf } from './atlas.ts';
import { display, type Variant } from './display.ts';
import { Node } from './node.ts';

/** Usual, disabled, refusing, inviting. */
export type Look = 'normal' | 'grey' | 'dark' | 'lit';

const DARK = 0x6a6f8a;

/** Puts an object where another one stands on the screen, and takes that away. */
function replace(old: Container, fresh: Container): void {
  fresh.position.copyFrom(old.position);
  fresh.rotation = old.rotation;
  fresh.alpha = old.alpha;
  fresh.visible = old.visible;
  const { parent } = old;
  if (!parent) return;
  parent.addChildAt(fresh, parent.getChildIndex(old));
  parent.removeChild(old);
}

/** Those whose pictures have not come yet. */
const late = new Set<Sprite>();

/** More pictures have come. */
export function showLatePictures(): void {
  const waiting = [...late];
  late.clear();
  for (const sprite of waiting) sprite.redraw();
}

/** A node that shows a picture. Its size is the picture's own until it is set; some pictures stretch by slices. */
export class Sprite extends Node {
  #picture = '';
  #frame: Frame | undefined;
  #tint = 0xffffff;
  #look: Look = 'normal';
  #ownSize = true;
  /** The picture's object, where the node needs a group of its own around it. */
  #inner: PixiSprite | NineSliceSprite | undefined;
  #glow: Sprite | undefined;
  /** Shows the picture's shape, all white. */
  #white = false;
  /** The object on the screen stretches by slices. */
  #sliced = false;

  constructor(picture = '', name = '') {
    super(name);
    if (picture) this.picture = picture;
  }

  protected override makeView(): Container | undefined {
    return display?.sprite();
  }

  get #object(): PixiSprite | NineSliceSprite | undefined {
    return this.#inner ?? (this.view as PixiSprite | undefined);
  }

  /** A picture can't hold others on the screen: with its first child it moves into a group and stands behind them. */
  protected override mount(child: Container, at: number): void {
    if (!this.#inner) this.#wrap();
    this.view!.addChildAt(child, at + 1);
  }

  #wrap(): void {
    const object = this.view as PixiSprite;
    const group = display!.group();
    replace(object, group);
    object.position.set(0, 0);
    object.rotation = 0;
    object.alpha = 1;
    object.visible = true;
    this.view = group;
    this.#inner = object;
    group.addChild(object);
    this.showScale();
  }

  get picture(): string {
    return this.#picture;
  }
  set picture(name: string) {
    if (this.#picture === name) return;
    this.#picture = name;
    this.redraw();
  }

  /** Looks its picture up, which may have come meanwhile. */
  redraw(): void {
    const name = this.#picture;
    this.#frame = frameOf(name);
    if (name && !this.#frame) late.add(this);
    const size = sizeOf(name);
    if (this.#ownSize && size) {
      super.width = size.width;
      super.height = size.height;
    }
    this.#draw();
  }

  override destroy(): void {
    late.delete(this);
    super.destroy();
  }

  override get width(): number {
    return super.width;
  }
  override set width(value: number) {
    this.#ownSize = false;
    super.width = value;
  }

  override get height(): number {
    return super.height;
  }
  override set height(value: number) {
    this.#ownSize = false;
    super.height = value;
  }

  get tint(): number {
    return this.#tint;
  }
  set tint(colour: number) {
    if (this.#tint === colour) return;
    this.#tint = colour;
    this.#colour();
  }

  get look(): Look {
    return this.#look;
  }
  set look(look: Look) {
    if (this.#look === look) return;
    const redraw = look === 'grey' || this.#look === 'grey';
    this.#look = look;
    if (redraw) this.#draw();
    this.#colour();
    this.#shine(look === 'lit');
  }

  /** A white copy above the picture; whoever lights it may pulse its opacity. */
  get glow(): Sprite | undefined {
    return this.#glow;
  }

  #shine(on: boolean): void {
    if (!on) {
      this.#glow?.destroy();
      this.#glow = undefined;
    } else if (!this.#glow) {
      this.#glow = new Sprite();
      this.#glow.#white = true;
      this.#glow.picture = this.#picture;
      this.#glow.opacity = 0.35 * 255;
      this.add(this.#glow, 0);
    }
  }

  #colour(): void {
    const object = this.#object;
    if (object) object.tint = this.#look === 'dark' ? DARK : this.#tint;
  }

  #draw(): void {
    if (!display) return;
    const frame = this.#frame;
    const stretched = frame?.slices !== undefined;
    if (stretched !== this.#sliced) this.#swapObject(stretched);
    const object = this.#object!;
    const variant: Variant | undefined = this.#white ? 'white' : this.#look === 'grey' ? 'grey' : undefined;
    const changed = () => {
      if (!this.destroyed) this.redraw();
    };
    object.texture = frame ? display.texture(frame, variant, changed) : display.empty;
    if (frame && object.texture === display.empty) late.add(this);
    if (frame?.slices) {
      const [left, top, right, bottom] = frame.slices;
      Object.assign(object, { leftWidth: left, topHeight: top, rightWidth: right, bottomHeight: bottom });
    }
    this.resized();
  }

  #swapObject(sliced: boolean): void {
    this.#sliced = sliced;
    const old = this.#object!;
    const fresh = sliced ? display!.slices() : display!.sprite();
    replace(old, fresh);
    old.destroy();
    if (this.#inner) this.#inner = fresh;
    else this.view = fresh;
    this.#colour();
  }

  protected override resized(): void {
    const object = this.#object;
    if (!object) return;
    if (this.#sliced) {
      object.width = this.width;
      object.height = this.height;
    }
    object.anchor.set(this.anchorX, 1 - this.anchorY);
    this.showScale();
  }

  protected override showScale(): void {
    if (!this.view) return;
    const frame = this.#frame;
    // A stretched picture hides its stretching in the scale; with children it must not pass on to them.
    const stretchX = frame && !this.#sliced ? this.width / frame.width : 1;
    const stretchY = frame && !this.#sliced ? this.height / frame.height : 1;
    if (this.#inner) {
      this.#inner.scale.set(stretchX, stretchY);
      this.view.scale.set(this.scaleX, this.scaleY);
    } else {
      this.view.scale.set(this.scaleX * stretchX, this.scaleY * stretchY);
    }
  }
}
