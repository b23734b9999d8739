import type { Container, NineSliceSprite, Sprite as PixiSprite } from 'pixi.js';
import { type Frame, frameOf, sizeOf } from './atlas.ts';
import { display, type Variant } from './display.ts';
import { Node } from './node.ts';

/** `grey` for disabled, `dark` for not allowed, `lit` for highlighted. */
export type Look = 'normal' | 'grey' | 'dark' | 'lit';

const DARK_TINT = 0x6a6f8a;

/** Replaces a PixiJS object with another one at the same position. */
function replaceView(old: Container, fresh: Container): void {
  fresh.position.copyFrom(old.position);
  fresh.rotation = old.rotation;
  fresh.alpha = old.alpha;
  fresh.visible = old.visible;
  const { parent } = old;
  if (!parent) return;
  parent.addChildAt(fresh, parent.getChildIndex(old));
  parent.removeChild(old);
}

/** Sprites whose pictures are not loaded yet. */
const unloaded = new Set<Sprite>();

/** Called when more pictures have been loaded. */
export function showLatePictures(): void {
  const waiting = [...unloaded];
  unloaded.clear();
  for (const sprite of waiting) sprite.redraw();
}

/**
 * A node that shows a picture. It has the picture's size until another one is set. Pictures with `slices` stretch as
 * nine-slices.
 */
export class Sprite extends Node {
  private _picture = '';
  private _frame: Frame | undefined;
  private _tint = 0xffffff;
  private _look: Look = 'normal';
  /** The node has the size of its picture, because no other size was set. */
  private _hasPictureSize = true;
  /** The PixiJS object of the picture, if the node has children; `view` is then a group that contains both. */
  private _innerView: PixiSprite | NineSliceSprite | undefined;
  private _glow: Sprite | undefined;
  /** Shows only the shape of the picture, in white. */
  private _isSilhouette = false;
  /** The PixiJS object is a nine-slice sprite. */
  private _sliced = false;

  constructor(picture = '', name = '') {
    super(name);
    if (picture) this.picture = picture;
  }

  protected override makeView(): Container | undefined {
    return display?.createSprite();
  }

  private get _pictureView(): PixiSprite | NineSliceSprite | undefined {
    return this._innerView ?? (this.view as PixiSprite | undefined);
  }

  /**
   * PixiJS sprites can't have children. When the first child is added, the picture moves into a group, behind the
   * children.
   */
  protected override insertView(child: Container, index: number): void {
    if (!this._innerView) this._wrap();
    this.view!.addChildAt(child, index + 1);
  }

  private _wrap(): void {
    const object = this.view as PixiSprite;
    const group = display!.createContainer();
    replaceView(object, group);
    object.position.set(0, 0);
    object.rotation = 0;
    object.alpha = 1;
    object.visible = true;
    this.view = group;
    this._innerView = object;
    group.addChild(object);
    this.updateScale();
  }

  get picture(): string {
    return this._picture;
  }
  set picture(name: string) {
    if (this._picture === name) return;
    this._picture = name;
    this.redraw();
  }

  /** Looks up the picture again, which may have been loaded meanwhile. */
  redraw(): void {
    const name = this._picture;
    this._frame = frameOf(name);
    if (name && !this._frame) unloaded.add(this);
    const size = sizeOf(name);
    if (this._hasPictureSize && size) {
      super.width = size.width;
      super.height = size.height;
    }
    this._draw();
  }

  override destroy(): void {
    unloaded.delete(this);
    super.destroy();
  }

  override get width(): number {
    return super.width;
  }
  override set width(value: number) {
    this._hasPictureSize = false;
    super.width = value;
  }

  override get height(): number {
    return super.height;
  }
  override set height(value: number) {
    this._hasPictureSize = false;
    super.height = value;
  }

  get tint(): number {
    return this._tint;
  }
  set tint(colour: number) {
    if (this._tint === colour) return;
    this._tint = colour;
    this._updateTint();
  }

  get look(): Look {
    return this._look;
  }
  set look(look: Look) {
    if (this._look === look) return;
    const redraw = look === 'grey' || this._look === 'grey';
    this._look = look;
    if (redraw) this._draw();
    this._updateTint();
    this._showGlow(look === 'lit');
  }

  /** White copy on top of the picture while `look` is "lit". The caller may animate its opacity. */
  get glow(): Sprite | undefined {
    return this._glow;
  }

  private _showGlow(on: boolean): void {
    if (!on) {
      this._glow?.destroy();
      this._glow = undefined;
    } else if (!this._glow) {
      this._glow = new Sprite();
      this._glow._isSilhouette = true;
      this._glow.picture = this._picture;
      this._glow.opacity = 0.35 * 255;
      this.add(this._glow, 0);
    }
  }

  private _updateTint(): void {
    const object = this._pictureView;
    if (object) object.tint = this._look === 'dark' ? DARK_TINT : this._tint;
  }

  private _draw(): void {
    if (!display) return;
    const frame = this._frame;
    const isSliced = frame?.slices !== undefined;
    if (isSliced !== this._sliced) this._replacePictureView(isSliced);
    const object = this._pictureView!;
    let variant: Variant | undefined;
    if (this._isSilhouette) variant = 'white';
    else if (this._look === 'grey') variant = 'grey';
    const changed = () => {
      if (!this.destroyed) this.redraw();
    };
    object.texture = frame ? display.texture(frame, variant, changed) : display.emptyTexture;
    if (frame && object.texture === display.emptyTexture) unloaded.add(this);
    if (frame?.slices) {
      const [left, top, right, bottom] = frame.slices;
      Object.assign(object, { leftWidth: left, topHeight: top, rightWidth: right, bottomHeight: bottom });
    }
    this.resized();
  }

  private _replacePictureView(sliced: boolean): void {
    this._sliced = sliced;
    const old = this._pictureView!;
    const fresh = sliced ? display!.createNineSlice() : display!.createSprite();
    replaceView(old, fresh);
    old.destroy();
    if (this._innerView) this._innerView = fresh;
    else this.view = fresh;
    this._updateTint();
  }

  protected override resized(): void {
    const object = this._pictureView;
    if (!object) return;
    if (this._sliced) {
      object.width = this.width;
      object.height = this.height;
    }
    object.anchor.set(this.anchorX, 1 - this.anchorY);
    this.updateScale();
  }

  protected override updateScale(): void {
    if (!this.view) return;
    const frame = this._frame;
    // The size of a picture is set by its scale, which its children must not inherit.
    const stretchX = frame && !this._sliced ? this.width / frame.width : 1;
    const stretchY = frame && !this._sliced ? this.height / frame.height : 1;
    if (this._innerView) {
      this._innerView.scale.set(stretchX, stretchY);
      this.view.scale.set(this.scaleX, this.scaleY);
    } else {
      this.view.scale.set(this.scaleX * stretchX, this.scaleY * stretchY);
    }
  }
}
