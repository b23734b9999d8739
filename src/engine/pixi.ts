// Without it PixiJS makes code from texts, which strict pages forbid.
import 'pixi.js/unsafe-eval';
import {
  Container,
  extensions,
  Graphics,
  ImageSource,
  NineSliceSprite,
  Rectangle,
  Sprite,
  Texture,
  type TextureSource,
  WebGLRenderer,
} from 'pixi.js';
import type { Frame } from './atlas.ts';
import type { Display, PageKind, Variant } from './display.ts';
import { fetchFile } from './files.ts';
import { decoded, Page, pageUploader } from './page.ts';

const sources = new Map<string, Page>();

/** The same answer, which tells how much of it has passed; a length that isn't known counts as endless. */
function watched({ body, headers }: Response, progress: (share: number) => void): Response {
  const length = Number(headers.get('content-length')) || Number.POSITIVE_INFINITY;
  let passed = 0;
  const meter = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(part, way) {
      passed += part.length;
      progress(Math.min(1, passed / length));
      way.enqueue(part);
    },
  });
  return new Response(body?.pipeThrough(meter));
}

/** Grey and white looks are made once, from the picture itself. */
async function recoloured({ page, x, y, w, h }: Frame, variant: Variant): Promise<TextureSource> {
  const bitmap = await sources.get(page)!.pixels();
  const canvas = new OffscreenCanvas(w, h);
  const pen = canvas.getContext('2d')!;
  const draw = () => pen.drawImage(bitmap, x, y, w, h, 0, 0, w, h);
  draw();
  // Not every browser has filters here, but all of them blend.
  pen.globalCompositeOperation = variant === 'grey' ? 'saturation' : 'source-in';
  pen.fillStyle = variant === 'grey' ? '#888' : '#fff';
  pen.fillRect(0, 0, w, h);
  if (variant === 'grey') {
    pen.globalCompositeOperation = 'destination-in';
    draw();
  }
  return new ImageSource({ resource: canvas });
}

/** After a lost graphics context PixiJS binds anew only what lay in the first texture units; the others would stay black. */
const SAFE_UNITS = 16;

function limitUnits({ limits, runners, texture }: WebGLRenderer<HTMLCanvasElement>): void {
  const contextChange = () => {
    limits.maxBatchableTextures = Math.min(SAFE_UNITS, limits.maxBatchableTextures);
    // It still believes the empty texture bound where the old context had it: that, too, would show as black.
    texture.resetState();
  };
  contextChange();
  // Each new context is measured anew.
  runners.contextChange.add({ contextChange });
}

export class PixiDisplay implements Display {
  readonly renderer: WebGLRenderer<HTMLCanvasElement>;
  readonly empty = Texture.EMPTY;
  density = 2;
  unit = 1;
  readonly #textures = new Map<string, Texture>();
  readonly #looks = new Map<string, Promise<void>>();

  private constructor(renderer: WebGLRenderer<HTMLCanvasElement>) {
    this.renderer = renderer;
  }

  static async open(canvas: HTMLCanvasElement): Promise<PixiDisplay> {
    extensions.add(pageUploader);
    const renderer = new WebGLRenderer<HTMLCanvasElement>();
    await renderer.init({
      canvas,
      antialias: false,
      backgroundColor: 0x1e2860,
      powerPreference: 'high-performance',
      preferWebGLVersion: 2,
      // The game has its own touches, and no use for filters.
      skipExtensionImports: true,
    });
    limitUnits(renderer);
    return new PixiDisplay(renderer);
  }

  get canvas(): HTMLCanvasElement {
    return this.renderer.canvas;
  }

  group = (): Container => new Container();
  sprite = (): Sprite => new Sprite(Texture.EMPTY);
  slices = (): NineSliceSprite => new NineSliceSprite(Texture.EMPTY);
  mask = (): Graphics => new Graphics();

  /** Pages go to the card as they come, each in a moment of its own: the first drawing costs nothing more. */
  async loadPage(address: string, { shrinks, waits }: PageKind, progress: (share: number) => void): Promise<void> {
    if (sources.has(address)) return;
    const answer = await fetchFile(address, { priority: waits ? 'low' : 'auto' });
    const picture = await watched(answer, progress).blob();
    const page = new Page(picture, await decoded(picture), shrinks);
    sources.set(address, page);
    this.renderer.texture.initSource(page);
  }

  unload(address: string): void {
    sources.get(address)?.leave();
  }

  texture(frame: Frame, variant?: Variant, changed: () => void = () => {}): Texture {
    const key = variant ? `${frame.name}|${variant}` : frame.name;
    const known = this.#textures.get(key);
    if (known) return known;
    const source = sources.get(frame.page);
    if (!source) return this.empty;
    if (variant) {
      void this.#recolour(key, frame, variant).then(changed);
      return variant === 'grey' ? this.texture(frame) : this.empty;
    }
    return this.#keep(key, frame, source, new Rectangle(frame.x, frame.y, frame.w, frame.h));
  }

  #keep(key: string, frame: Frame, source: TextureSource, place: Rectangle): Texture {
    const { trimX, trimY, width, height, w, h, density } = frame;
    const texture = new Texture({
      source,
      frame: place,
      orig: new Rectangle(0, 0, width, height),
      trim: new Rectangle(trimX, trimY, w / density, h / density),
    });
    this.#textures.set(key, texture);
    return texture;
  }

  /** Many may ask for the same look before it is there. */
  #recolour(key: string, frame: Frame, variant: Variant): Promise<void> {
    const known = this.#looks.get(key);
    if (known) return known;
    const look = recoloured(frame, variant)
      .then((source) => {
        this.#keep(key, frame, source, new Rectangle(0, 0, frame.w, frame.h));
      })
      // One that failed may be asked for again.
      .finally(() => this.#looks.delete(key));
    this.#looks.set(key, look);
    return look;
  }

  painted(canvas: HTMLCanvasElement | OffscreenCanvas, density: number): Texture {
    // A source made for canvases would set their size anew, a hair off at some densities, and so empty them.
    return new Texture({ source: new ImageSource({ resource: canvas, resolution: density }) });
  }

  part(texture: Texture, x: number, width: number, density: number): Texture {
    return new Texture({
      source: texture.source,
      frame: new Rectangle(x / density, 0, width / density, texture.frame.height),
    });
  }
}
