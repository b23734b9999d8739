import type { Container, Graphics, NineSliceSprite, Sprite, Texture } from 'pixi.js';
import type { Frame } from './atlas.ts';

/** Recoloured versions of a picture. `white` is its shape in white. They are created when they are first needed. */
export type Variant = 'grey' | 'white';

export interface PageOptions {
  /** Create mipmaps, because the pictures are also shown at smaller sizes. */
  mipmaps: boolean;
  /** Download with low priority. */
  lowPriority: boolean;
}

/** What nodes need from the renderer. Tests run without a display; their nodes are plain data. */
export interface Display {
  createContainer(): Container;
  createSprite(): Sprite;
  createNineSlice(): NineSliceSprite;
  createMask(): Graphics;
  /** Downloads an atlas page and uploads it to the graphics card. `progress` receives the loaded share, from 0 to 1. */
  loadPage(address: string, options: PageOptions, progress: (share: number) => void): Promise<void>;
  /** Frees the graphics memory of a page until it is drawn again. */
  unload(address: string): void;
  /**
   * Returns the texture of a picture, which is empty until its page is loaded. A variant takes a moment to create:
   * `changed` is called when it is ready, and the caller asks again.
   */
  texture(frame: Frame, variant?: Variant, changed?: () => void): Texture;
  /** Returns a texture of a painted canvas with `density` pixels per design unit. */
  canvasTexture(canvas: HTMLCanvasElement | OffscreenCanvas, density: number): Texture;
  /** Returns a vertical strip of a painted texture. `x` and `width` are pixels of its canvas. */
  subTexture(texture: Texture, x: number, width: number, density: number): Texture;
  /** Pixels per design unit with which texts should be painted. */
  readonly density: number;
  readonly emptyTexture: Texture;
  readonly canvas: HTMLCanvasElement;
  /** CSS pixels per design unit. */
  readonly scale: number;
}

export let display: Display | undefined;

export function useDisplay(other: Display | undefined): void {
  display = other;
}
