import type { Container } from 'pixi.js';
import type { Component } from './component.ts';
import { display } from './display.ts';
import type { TouchHandler } from './touch.ts';

export interface Point {
  x: number;
  y: number;
}

/**
 * A node of the scene tree. The y axis points up, angles turn counter-clockwise, and positions are relative to the
 * parent's anchor. Nodes are plain data; setters also update the PixiJS object where there is a display.
 */
export class Node {
  name = '';
  readonly children: Node[] = [];
  readonly components: Component[] = [];
  /** Handles touches on this node. Without it, touches go to the nodes beneath. */
  touch: TouchHandler | undefined;
  /** Enlarges the touch area on every side, in design units. */
  touchPad = 0;
  /** Children are neither drawn nor touchable outside this node's area. */
  readonly clips: boolean = false;
  destroyed = false;

  /** The PixiJS object; undefined if there is no display. */
  protected view: Container | undefined;
  // For the oldest supported phones, the build turns every `#field` into a slow WeakMap look-up. Classes that run every
  // frame for each piece, monster and shot therefore use `private _field`.
  private _parent: Node | undefined;
  private _x = 0;
  private _y = 0;
  private _scaleX = 1;
  private _scaleY = 1;
  private _angle = 0;
  private _opacity = 255;
  private _width = 0;
  private _height = 0;
  private _anchorX = 0.5;
  private _anchorY = 0.5;
  private _order = 0;
  private _active = true;
  private _live = false;

  constructor(name = '') {
    this.name = name;
    this.view = this.makeView();
  }

  /**
   * Gives this node a render group of its own, so that adding or removing children doesn't rebuild the rest of the
   * screen.
   */
  useRenderGroup(): void {
    if (this.view) this.view.isRenderGroup = true;
  }

  /** False for a node that is completely covered: it isn't drawn, but its components go on. */
  set drawn(drawn: boolean) {
    if (this.view) this.view.renderable = drawn;
  }

  /** Creates the PixiJS object of this node. */
  protected makeView(): Container | undefined {
    return display?.createContainer();
  }

  /** Adds the PixiJS object of a child. */
  protected insertView(child: Container, index: number): void {
    this.view?.addChildAt(child, index);
  }

  /** The PixiJS object, for the `Screen` that renders the root. */
  get rootView(): Container | undefined {
    return this.view;
  }

  get parent(): Node | undefined {
    return this._parent;
  }

  get x(): number {
    return this._x;
  }
  set x(value: number) {
    this._x = value;
    if (this.view) this.view.position.x = value;
  }

  get y(): number {
    return this._y;
  }
  set y(value: number) {
    this._y = value;
    if (this.view) this.view.position.y = -value;
  }

  /** Sets both coordinates. */
  place(x: number, y: number): void {
    this._x = x;
    this._y = y;
    if (this.view) this.view.position.set(x, -y);
  }

  get scaleX(): number {
    return this._scaleX;
  }
  set scaleX(value: number) {
    this._scaleX = value;
    this.updateScale();
  }

  get scaleY(): number {
    return this._scaleY;
  }
  set scaleY(value: number) {
    this._scaleY = value;
    this.updateScale();
  }

  /** Sets both scales; reading returns the horizontal one. */
  get scale(): number {
    return this._scaleX;
  }
  set scale(value: number) {
    this._scaleX = value;
    this._scaleY = value;
    this.updateScale();
  }

  protected updateScale(): void {
    if (this.view) this.view.scale.set(this._scaleX, this._scaleY);
  }

  /** In degrees, counter-clockwise. */
  get angle(): number {
    return this._angle;
  }
  set angle(value: number) {
    this._angle = value;
    if (this.view) this.view.rotation = (-value * Math.PI) / 180;
  }

  /** From 0 (invisible) to 255. */
  get opacity(): number {
    return this._opacity;
  }
  set opacity(value: number) {
    this._opacity = value;
    if (this.view) this.view.alpha = value / 255;
  }

  get width(): number {
    return this._width;
  }
  set width(value: number) {
    if (this._width === value) return;
    this._width = value;
    this.resized();
  }

  get height(): number {
    return this._height;
  }
  set height(value: number) {
    if (this._height === value) return;
    this._height = value;
    this.resized();
  }

  /** Anchor point as fractions of the size, from the left and from the bottom. */
  get anchorX(): number {
    return this._anchorX;
  }
  set anchorX(value: number) {
    this._anchorX = value;
    this.resized();
  }

  get anchorY(): number {
    return this._anchorY;
  }
  set anchorY(value: number) {
    this._anchorY = value;
    this.resized();
  }

  /** Called when the size or the anchor has changed. */
  protected resized(): void {}

  get active(): boolean {
    return this._active;
  }
  set active(value: boolean) {
    if (this._active === value) return;
    this._active = value;
    if (this.view) this.view.visible = value;
    if (this._parent?.live) this._setLive(value);
  }

  /** True while this node and all its ancestors are active in the running scene. */
  get live(): boolean {
    return this._live;
  }

  /** Drawing order among siblings: higher values are drawn on top, equal ones in the order in which they were added. */
  get order(): number {
    return this._order;
  }
  set order(value: number) {
    if (this._order === value) return;
    this._order = value;
    const parent = this._parent;
    if (!parent) return;
    parent.children.splice(parent.children.indexOf(this), 1);
    parent._insert(this, parent._indexFor(value));
  }

  private _indexFor(order: number): number {
    let index = this.children.length;
    while (index > 0 && this.children[index - 1]._order > order) index--;
    return index;
  }

  private _insert(child: Node, index: number): void {
    this.children.splice(index, 0, child);
    if (child.view) this.insertView(child.view, index);
  }

  /** Adds a child in front of all siblings of the same `order`, or at the given index. */
  add<T extends Node>(child: T, index?: number): T {
    child.remove();
    this._insert(child, index === undefined ? this._indexFor(child._order) : Math.min(index, this.children.length));
    child._parent = this;
    if (this._live && child._active) child._setLive(true);
    return child;
  }

  /** Removes the node from its parent. It can be added again. */
  remove(): void {
    const parent = this._parent;
    if (!parent) return;
    parent.children.splice(parent.children.indexOf(this), 1);
    this.view?.removeFromParent();
    this._parent = undefined;
    if (this._live) this._setLive(false);
  }

  destroy(): void {
    if (this.destroyed) return;
    this.remove();
    this.destroyed = true;
    for (const component of this.components) component.destroy();
    for (const child of [...this.children]) child.destroy();
    this.view?.destroy({ children: true });
    this.view = undefined;
  }

  /** Starts or stops the scene tree with this node as its root. */
  run(running: boolean): void {
    if (this._live !== running) this._setLive(running);
  }

  /** Called when `live` changes. */
  protected liveChanged(_live: boolean): void {}

  private _setLive(live: boolean): void {
    this._live = live;
    this.liveChanged(live);
    for (const component of [...this.components]) component.setAwake(live);
    for (const child of [...this.children]) if (child._active && child._live !== live) child._setLive(live);
  }

  addComponent<T extends Component>(component: T): T {
    component.attach(this);
    this.components.push(component);
    if (this._live) component.setAwake(true);
    return component;
  }

  /** Returns whether this node is `node` or one of its descendants. */
  isIn(node: Node): boolean {
    return node === this || this._parent?.isIn(node) === true;
  }

  /** Returns the first descendant with that name. */
  find(name: string): Node | undefined {
    for (const child of this.children) {
      const found = child.name === name ? child : child.find(name);
      if (found) return found;
    }
    return undefined;
  }

  /** Converts a point from the parent's coordinates to this node's own. */
  fromParent(point: Point): Point {
    const x = point.x - this._x;
    const y = point.y - this._y;
    const angle = (-this._angle * Math.PI) / 180;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    return { x: (x * cos - y * sin) / (this._scaleX || 1e-9), y: (x * sin + y * cos) / (this._scaleY || 1e-9) };
  }

  toParent(point: Point): Point {
    const x = point.x * this._scaleX;
    const y = point.y * this._scaleY;
    const angle = (this._angle * Math.PI) / 180;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    return { x: this._x + x * cos - y * sin, y: this._y + x * sin + y * cos };
  }

  /** Converts a point from this node's coordinates to those of the root, or of the given ancestor. */
  toWorld(point: Point = { x: 0, y: 0 }, ancestor?: Node): Point {
    let result = point;
    for (let node: Node | undefined = this; node && node !== ancestor; node = node._parent)
      result = node.toParent(result);
    return result;
  }

  fromWorld(point: Point): Point {
    return this.fromParent(this._parent ? this._parent.fromWorld(point) : point);
  }

  /** Returns whether a point is inside the node, including `touchPad`. The point is in the node's own coordinates. */
  contains({ x, y }: Point): boolean {
    const pad = this.touchPad;
    const left = -this._anchorX * this._width;
    const bottom = -this._anchorY * this._height;
    return x >= left - pad && x <= left + this._width + pad && y >= bottom - pad && y <= bottom + this._height + pad;
  }
}
