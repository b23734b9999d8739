import { Digits } from './digits.ts';
import { Label, type LabelOptions } from './label.ts';
import { Node } from './node.ts';
import { Sprite } from './sprite.ts';
import type { TextStyle } from './textStyle.ts';

/**
 * A layout: a tree of nodes that is written as one expression. `parts` has all named nodes, with their types.
 *
 *     const layout = () => group('counter', { x: -265, y: 20 }, sprite('icon', 'icon/gold'), digits('amount', 0, GOLD));
 *     const { node, parts } = layout();   // parts.icon is a Sprite, parts.amount are Digits
 */
export interface Tree<Parts = object, N extends Node = Node> {
  node: N;
  parts: Parts;
}

type Place =
  'x' | 'y' | 'angle' | 'scale' | 'scaleX' | 'scaleY' | 'opacity' | 'width' | 'height' | 'anchorX' | 'anchorY';

type Props<N extends Node = Node> = Partial<
  Pick<N, Extract<keyof N, Place | 'order' | 'active' | 'touchPad' | 'tint' | 'look' | 'share'>>
>;

/** Turns a union type into an intersection. */
type Intersection<U> = (U extends unknown ? (it: U) => void : never) extends (it: infer I) => void ? I : never;
type PartsOf<Children extends readonly Tree[]> = Children extends readonly []
  ? object
  : Intersection<Children[number]['parts']>;
/** Nodes without a name are not included in `parts`. */
type Named<Name extends string, N extends Node> = Name extends '' ? object : { [K in Name]: N };

/** Gives a node its name, properties and children. */
export function branch<Name extends string, N extends Node, const Children extends readonly Tree[]>(
  name: Name,
  node: N,
  props: Props<N>,
  children: Children,
): Tree<Named<Name, N> & PartsOf<Children>, N> {
  node.name = name;
  Object.assign(node, props);
  const parts: Record<string, Node> = name ? { [name]: node } : {};
  for (const child of children) {
    node.add(child.node);
    Object.assign(parts, child.parts);
  }
  return { node, parts: parts as never };
}

export const group = <Name extends string, const Children extends readonly Tree[]>(
  name: Name,
  props: Props = {},
  ...children: Children
) => branch(name, new Node(), props, children);

export const sprite = <Name extends string, const Children extends readonly Tree[]>(
  name: Name,
  picture: string,
  props: Props<Sprite> = {},
  ...children: Children
) => branch(name, new Sprite(picture), props, children);

export const label = <Name extends string>(
  name: Name,
  text: string | number,
  style: TextStyle,
  props: Props<Label> = {},
  options: LabelOptions = {},
) => branch(name, new Label(text, style, options), props, []);

export const digits = <Name extends string>(
  name: Name,
  text: string | number,
  style: TextStyle,
  props: Props<Digits> = {},
) => branch(name, new Digits(text, style), props, []);

/** Adds an existing node of any other class to a layout. */
export const custom = <Name extends string, N extends Node>(name: Name, node: N, props: Props<N> = {}) =>
  branch(name, node, props, []);
