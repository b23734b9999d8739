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
  #parent: Node | undefined;
  #x = 0;
  #y = 0;
  #scaleX = 1;
  #scaleY = 1;
  #angle = 0;
  #opacity = 255;
  #width = 0;
  #height = 0;
  #anchorX = 0.5;
  #anchorY = 0.5;
  #order = 0;
  #active = true;
  #live = false;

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
    return this.#parent;
  }

  get x(): number {
    return this.#x;
  }
  set x(value: number) {
    this.#x = value;
    if (this.view) this.view.position.x = value;
  }

  get y(): number {
    return this.#y;
  }
  set y(value: number) {
    this.#y = value;
    if (this.view) this.view.position.y = -value;
  }

  /** Both coordinates at once. */
  place(x: number, y: number): void {
    this.#x = x;
    this.#y = y;
    if (this.view) this.view.position.set(x, -y);
  }

  get scaleX(): number {
    return this.#scaleX;
  }
  set scaleX(value: number) {
    this.#scaleX = value;
    this.showScale();
  }

  get scaleY(): number {
    return this.#scaleY;
  }
  set scaleY(value: number) {
    this.#scaleY = value;
    this.showScale();
  }

  /** Both directions; reading gives the horizontal one. */
  get scale(): number {
    return this.#scaleX;
  }
  set scale(value: number) {
    this.#scaleX = value;
    this.#scaleY = value;
    this.showScale();
  }

  protected showScale(): void {
    if (this.view) this.view.scale.set(this.#scaleX, this.#scaleY);
  }

  /** Degrees. */
  get angle(): number {
    return this.#angle;
  }
  set angle(value: number) {
    this.#angle = value;
    if (this.view) this.view.rotation = (-value * Math.PI) / 180;
  }

  /** 0 to 255. */
  get opacity(): number {
    return this.#opacity;
  }
  set opacity(value: number) {
    this.#opacity = value;
    if (this.view) this.view.alpha = value / 255;
  }

  get width(): number {
    return this.#width;
  }
  set width(value: number) {
    if (this.#width === value) return;
    this.#width = value;
    this.resized();
  }

  get height(): number {
    return this.#height;
  }
  set height(value: number) {
    if (this.#height === value) return;
    this.#height = value;
    this.resized();
  }

  /** Fractions of the size, from the left and from the bottom. */
  get anchorX(): number {
    return this.#anchorX;
  }
  set anchorX(value: number) {
    this.#anchorX = value;
    this.resized();
  }

  get anchorY(): number {
    return this.#anchorY;
  }
  set anchorY(value: number) {
    this.#anchorY = value;
    this.resized();
  }

  /** Size or anchor has changed. */
  protected resized(): void {}

  get active(): boolean {
    return this.#active;
  }
  set active(value: boolean) {
    if (this.#active === value) return;
    this.#active = value;
    if (this.view) this.view.visible = value;
    if (this.#parent?.live) this.#setLive(value);
  }

  /** Active up to the root of the running scene. */
  get live(): boolean {
    return this.#live;
  }

  /** Among its sisters: higher ones are drawn above, equal ones in the order of joining. */
  get order(): number {
    return this.#order;
  }
  set order(value: number) {
    if (this.#order === value) return;
    this.#order = value;
    const parent = this.#parent;
    if (!parent) return;
    parent.children.splice(parent.children.indexOf(this), 1);
    parent.#insert(this, parent.#placeFor(value));
  }

  #placeFor(order: number): number {
    let at = this.children.length;
    while (at > 0 && this.children[at - 1].#order > order) at--;
    return at;
  }

  #insert(child: Node, at: number): void {
    this.children.splice(at, 0, child);
    if (child.view) this.mount(child.view, at);
  }

  /** Takes a node in as the last of its order, or at the given place among its sisters. */
  add<T extends Node>(child: T, at?: number): T {
    child.remove();
    this.#insert(child, at === undefined ? this.#placeFor(child.#order) : Math.min(at, this.children.length));
    child.#parent = this;
    if (this.#live && child.#active) child.#setLive(true);
    return child;
  }

  /** Takes the node out of the tree; it can join again. */
  remove(): void {
    const parent = this.#parent;
    if (!parent) return;
    parent.children.splice(parent.children.indexOf(this), 1);
    this.view?.removeFromParent();
    this.#parent = undefined;
    if (this.#live) this.#setLive(false);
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
    if (this.#live !== running) this.#setLive(running);
  }

  /** The node has come to life or gone to sleep. */
  protected awakened(_live: boolean): void {}

  #setLive(live: boolean): void {
    this.#live = live;
    this.awakened(live);
    for (const component of [...this.components]) component.wake(live);
    for (const child of [...this.children]) if (child.#active && child.#live !== live) child.#setLive(live);
  }

  addComponent<T extends Component>(component: T): T {
    component.attach(this);
    this.components.push(component);
    if (this.#live) component.wake(true);
    return component;
  }

  /** True below that node, and for itself. */
  isIn(node: Node): boolean {
    return node === this || this.#parent?.isIn(node) === true;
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
    const x = at.x - this.#x;
    const y = at.y - this.#y;
    const turn = (-this.#angle * Math.PI) / 180;
    const cos = Math.cos(turn);
    const sin = Math.sin(turn);
    return { x: (x * cos - y * sin) / (this.#scaleX || 1e-9), y: (x * sin + y * cos) / (this.#scaleY || 1e-9) };
  }

  toParent(at: Point): Point {
    const x = at.x * this.#scaleX;
    const y = at.y * this.#scaleY;
    const turn = (this.#angle * Math.PI) / 180;
    const cos = Math.cos(turn);
    const sin = Math.sin(turn);
    return { x: this.#x + x * cos - y * sin, y: this.#y + x * sin + y * cos };
  }

  /** From this node's coordinates to those of the whole tree, or of one of its ancestors. */
  toWorld(at: Point = { x: 0, y: 0 }, ancestor?: Node): Point {
    let point = at;
    for (let node: Node | undefined = this; node && node !== ancestor; node = node.#parent)
      point = node.toParent(point);
    return point;
  }

  fromWorld(at: Point): Point {
    return this.fromParent(this.#parent ? this.#parent.fromWorld(at) : at);
  }

  /** Whether a point in the node's own coordinates lies on it. */
  contains(at: Point): boolean {
    const pad = this.touchPad;
    const left = -this.#anchorX * this.#width;
    const bottom = -this.#anchorY * this.#height;
    return (
      at.x >= left - pad &&
      at.x <= left + this.#width + pad &&
      at.y >= bottom - pad &&
      at.y <= bottom + this.#height + pad
    );
  }
}
