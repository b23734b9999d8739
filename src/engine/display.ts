import type { Container, Graphics, NineSliceSprite, Sprite, Texture } from 'pixi.js';
import type { Frame } from './atlas.ts';

/** Looks that are made from a picture when first asked for. */
export type Variant = 'grey' | 'white';

export interface PageKind {
  /** Its pictures are shown smaller, too. */
  shrinks: boolean;
  /** Everything else that is on its way goes first. */
  waits: boolean;
}

/** What nodes ask of the screen. In headless runs there is none, and nodes are plain data. */
export interface Display {
  group(): Container;
  sprite(): Sprite;
  slices(): NineSliceSprite;
  mask(): Graphics;
  /** Makes a page of an atlas ready for drawing; `progress` tells how much of it has arrived, 0 to 1. */
  loadPage(address: string, kind: PageKind, progress: (share: number) => void): Promise<void>;
  /** Takes a page off the graphics card until it is drawn again. */
  unload(address: string): void;
  /** Empty until the picture's page has come. Another look takes a moment to make: `changed` tells when to ask again. */
  texture(frame: Frame, variant?: Variant, changed?: () => void): Texture;
  /** A texture of something painted; `density` pixels to a unit. */
  painted(canvas: HTMLCanvasElement | OffscreenCanvas, density: number): Texture;
  /** A column of a painted texture, in pixels of its canvas. */
  part(texture: Texture, x: number, width: number, density: number): Texture;
  /** Pixels to a unit that painting should use. */
  readonly density: number;
  readonly empty: Texture;
  readonly canvas: HTMLCanvasElement;
  /** Pixels of the page to a design unit. */
  readonly unit: number;
}

export let display: Display | undefined;

export function useDisplay(it: Display | undefined): void {
  display = it;
}
