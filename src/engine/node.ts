import type { Container } from 'pixi.js';
import type { Component } from './component.ts';
import { display } from './display.ts';
import type { TouchHandler } from './touch.ts';

export interface Point {
  x: number;
  y: number;
}

/**
 * Something with a place in the tree. The y axis points up, angles turn counter-clockwise, and a node's place
 * counts from its parent's anchor. Fields are plain data; they write through to the screen where there is one.
 */
export class Node {
  name = '';
  readonly children: Node[] = [];
  readonly components: Component[] = [];
  /** Takes touches; without it they fall through to what lies beneath. */
  touch: TouchHandler | undefined;
  /** Makes the touched area larger than the node, on every side. */
  touchPad = 0;
  /** What lies outside the node's area is neither shown nor touched. */
  readonly clips: boolean = false;
  destroyed = false;

  /** Carries place, size and opacity on the screen. */
  protected view: Container | undefined;
  // The build turns each `#field` into a look-up in a WeakMap, for the oldest promised phones. What runs each frame for
  // every piece, monster and shot has `private _field` instead.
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

  /** Draws this node by itself: what joins or leaves it costs the rest of the screen nothing. */
  drawApart(): void {
    if (this.view) this.view.isRenderGroup = true;
  }

  /** False for what goes on unseen: it costs no drawing. */
  set drawn(drawn: boolean) {
    if (this.view) this.view.renderable = drawn;
  }

  /** The screen's object for this node. */
  protected makeView(): Container | undefined {
    return display?.group();
  }

  /** Puts a child's object on the screen. */
  protected mount(child: Container, at: number): void {
    this.view?.addChildAt(child, at);
  }

  /** For the layer that puts the root on the screen. */
  get screenObject(): Container | undefined {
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

  /** Both coordinates at once. */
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
    this.showScale();
  }

  get scaleY(): number {
    return this._scaleY;
  }
  set scaleY(value: number) {
    this._scaleY = value;
    this.showScale();
  }

  /** Both directions; reading gives the horizontal one. */
  get scale(): number {
    return this._scaleX;
  }
  set scale(value: number) {
    this._scaleX = value;
    this._scaleY = value;
    this.showScale();
  }

  protected showScale(): void {
    if (this.view) this.view.scale.set(this._scaleX, this._scaleY);
  }

  /** Degrees. */
  get angle(): number {
    return this._angle;
  }
  set angle(value: number) {
    this._angle = value;
    if (this.view) this.view.rotation = (-value * Math.PI) / 180;
  }

  /** 0 to 255. */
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

  /** Fractions of the size, from the left and from the bottom. */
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

  /** Size or anchor has changed. */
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

  /** Active up to the root of the running scene. */
  get live(): boolean {
    return this._live;
  }

  /** Among its sisters: higher ones are drawn above, equal ones in the order of joining. */
  get order(): number {
    return this._order;
  }
  set order(value: number) {
    if (this._order === value) return;
    this._order = value;
    const parent = this._parent;
    if (!parent) return;
    parent.children.splice(parent.children.indexOf(this), 1);
    parent._insert(this, parent._placeFor(value));
  }

  private _placeFor(order: number): number {
    let at = this.children.length;
    while (at > 0 && this.children[at - 1]._order > order) at--;
    return at;
  }

  private _insert(child: Node, at: number): void {
    this.children.splice(at, 0, child);
    if (child.view) this.mount(child.view, at);
  }

  /** Takes a node in as the last of its order, or at the given place among its sisters. */
  add<T extends Node>(child: T, at?: number): T {
    child.remove();
    this._insert(child, at === undefined ? this._placeFor(child._order) : Math.min(at, this.children.length));
    child._parent = this;
    if (this._live && child._active) child._setLive(true);
    return child;
  }

  /** Takes the node out of the tree; it can join again. */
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

  /** Makes this node the root of the running scene, or ends that. */
  run(running: boolean): void {
    if (this._live !== running) this._setLive(running);
  }

  /** The node has come to life or gone to sleep. */
  protected awakened(_live: boolean): void {}

  private _setLive(live: boolean): void {
    this._live = live;
    this.awakened(live);
    for (const component of [...this.components]) component.wake(live);
    for (const child of [...this.children]) if (child._active && child._live !== live) child._setLive(live);
  }

  addComponent<T extends Component>(component: T): T {
    component.attach(this);
    this.components.push(component);
    if (this._live) component.wake(true);
    return component;
  }

  /** True below that node, and for itself. */
  isIn(node: Node): boolean {
    return node === this || this._parent?.isIn(node) === true;
  }

  /** The first node of that name below this one. */
  find(name: string): Node | undefined {
    for (const child of this.children) {
      const found = child.name === name ? child : child.find(name);
      if (found) return found;
    }
    return undefined;
  }

  /** From the parent's coordinates into this node's own. */
  fromParent(at: Point): Point {
    const x = at.x - this._x;
    const y = at.y - this._y;
    const turn = (-this._angle * Math.PI) / 180;
    const cos = Math.cos(turn);
    const sin = Math.sin(turn);
    return { x: (x * cos - y * sin) / (this._scaleX || 1e-9), y: (x * sin + y * cos) / (this._scaleY || 1e-9) };
  }

  toParent(at: Point): Point {
    const x = at.x * this._scaleX;
    const y = at.y * this._scaleY;
    const turn = (this._angle * Math.PI) / 180;
    const cos = Math.cos(turn);
    const sin = Math.sin(turn);
    return { x: this._x + x * cos - y * sin, y: this._y + x * sin + y * cos };
  }

  /** From this node's coordinates to those of the whole tree, or of one of its ancestors. */
  toWorld(at: Point = { x: 0, y: 0 }, ancestor?: Node): Point {
    let point = at;
    for (let node: Node | undefined = this; node && node !== ancestor; node = node._parent)
      point = node.toParent(point);
    return point;
  }

  fromWorld(at: Point): Point {
    return this.fromParent(this._parent ? this._parent.fromWorld(at) : at);
  }

  /** Whether a point in the node's own coordinates lies on it. */
  contains(at: Point): boolean {
    const pad = this.touchPad;
    const left = -this._anchorX * this._width;
    const bottom = -this._anchorY * this._height;
    return (
      at.x >= left - pad &&
      at.x <= left + this._width + pad &&
      at.y >= bottom - pad &&
      at.y <= bottom + this._height + pad
    );
  }
}
