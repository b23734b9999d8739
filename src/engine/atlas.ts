/** A picture on an atlas page. `x`, `y`, `w` and `h` are pixels on that page; all other sizes are in design units. */
export interface Frame {
  readonly name: string;
  readonly page: string;
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
  /** Transparent margins that were cut off on the left and at the top, and the full size including them. */
  readonly trimX: number;
  readonly trimY: number;
  readonly width: number;
  readonly height: number;
  /** Pixels per design unit. */
  readonly density: number;
  /** Nine-slice borders, which keep their size when the picture is stretched: left, top, right, bottom. */
  readonly slices: readonly [number, number, number, number] | undefined;
}

/** A picture in the JSON file. Lengths are pixels. */
type FrameRow = [
  page: number,
  x: number,
  y: number,
  w: number,
  h: number,
  trimX: number,
  trimY: number,
  fullWidth: number,
  fullHeight: number,
  density: number,
];

export type Size = Pick<Frame, 'width' | 'height'>;

/** Content of a bundle's JSON file, which is in the same folder as the page images. */
export interface AtlasData {
  pages: string[];
  /** Indexes of pages without mipmaps: their pictures touch each other, and shrunken copies would show seams. */
  exact?: number[];
  /**
   * Index of the first page that is not needed at the start. `Bundle.loadLatePages` loads it and all pages after it.
   */
  late?: number;
  frames: Record<string, FrameRow>;
  slices?: Record<string, [number, number, number, number]>;
  /** Width and height of pictures from other bundles, so that layouts are right before those are loaded. */
  sizes?: Record<string, readonly [number, number]>;
}

const frames = new Map<string, Frame>();
const sizes = new Map<string, Size>();

/** Registers the pictures of a bundle. `base` is the URL of its folder, with a slash at the end. */
export function addAtlas(data: AtlasData, base: string): void {
  for (const [name, [width, height]] of Object.entries(data.sizes ?? {})) sizes.set(name, { width, height });
  for (const [name, row] of Object.entries(data.frames)) {
    const [page, x, y, w, h, trimX, trimY, fullWidth, fullHeight, density] = row;
    const slices = data.slices?.[name];
    frames.set(name, {
      name,
      page: `${base}${data.pages[page]}`,
      x,
      y,
      w,
      h,
      trimX: trimX / density,
      trimY: trimY / density,
      width: fullWidth / density,
      height: fullHeight / density,
      density,
      slices: slices && (slices.map((border) => border / density) as [number, number, number, number]),
    });
  }
}

export const frameOf = (name: string): Frame | undefined => frames.get(name);

/** Returns the size of a picture, often before the picture is loaded, so that sprites can reserve their space. */
export const sizeOf = (name: string): Size | undefined => frames.get(name) ?? sizes.get(name);
