/** A picture of an atlas. Sizes in design units, the place on its page in pixels. */
export interface Frame {
  readonly name: string;
  readonly page: string;
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
  /** What was cut away around it, and its full size. */
  readonly trimX: number;
  readonly trimY: number;
  readonly width: number;
  readonly height: number;
  readonly density: number;
  /** Borders that keep their size when it stretches: left, top, right, bottom. */
  readonly slices: readonly [number, number, number, number] | undefined;
}

type Row = [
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

/** The description that stands beside the pages of a bundle. */
export interface AtlasData {
  pages: string[];
  /** Pages that hold what meets its neighbours; shrunken copies of them would show seams. */
  exact?: number[];
  /** Pages from this one on are not needed at first. */
  late?: number;
  frames: Record<string, Row>;
  slices?: Record<string, [number, number, number, number]>;
  /** Width and height of pictures that other bundles will bring. */
  sizes?: Record<string, readonly [number, number]>;
}

const frames = new Map<string, Frame>();
const sizes = new Map<string, Size>();

/** Makes the pictures of a bundle known; `base` is the address of its folder. */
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

/** Known before the picture itself: what shows it takes its place at once. */
export const sizeOf = (name: string): Size | undefined => frames.get(name) ?? sizes.get(name);
