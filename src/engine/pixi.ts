// Without this import, PixiJS generates code at run time, which a strict content security policy forbids.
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
import { AtlasPage, decode, pageUploader } from './atlasPage.ts';
import type { Display, PageOptions, Variant } from './display.ts';
import { fetchFile } from './files.ts';

/** Loaded atlas pages, by URL. */
const sources = new Map<string, AtlasPage>();

/**
 * Returns the same response, and reports the received share while it is read. If the length is unknown, it reports 0.
 */
function withProgress({ body, headers }: Response, onProgress: (share: number) => void): Response {
  const length = Number(headers.get('content-length')) || Number.POSITIVE_INFINITY;
  let received = 0;
  const counter = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(chunk, controller) {
      received += chunk.length;
      onProgress(Math.min(1, received / length));
      controller.enqueue(chunk);
    },
  });
  return new Response(body?.pipeThrough(counter));
}

/** Creates the grey or white version of a picture. */
async function recolour({ page, x, y, w, h }: Frame, variant: Variant): Promise<TextureSource> {
  const bitmap = await sources.get(page)!.pixels();
  const canvas = new OffscreenCanvas(w, h);
  const context = canvas.getContext('2d')!;
  const draw = () => context.drawImage(bitmap, x, y, w, h, 0, 0, w, h);
  draw();
  // Not every browser supports canvas filters, but all support blend modes.
  context.globalCompositeOperation = variant === 'grey' ? 'saturation' : 'source-in';
  context.fillStyle = variant === 'grey' ? '#888' : '#fff';
  context.fillRect(0, 0, w, h);
  if (variant === 'grey') {
    // The grey rectangle also covers the transparent parts: cut them out again.
    context.globalCompositeOperation = 'destination-in';
    draw();
  }
  return new ImageSource({ resource: canvas });
}

/**
 * Number of texture units to use. After a lost graphics context, PixiJS binds only the textures in the first 16 again;
 * pictures in the others would stay black.
 */
const MAX_TEXTURE_UNITS = 16;

function limitTextureUnits({ limits, runners, texture }: WebGLRenderer<HTMLCanvasElement>): void {
  const contextChange = () => {
    limits.maxBatchableTextures = Math.min(MAX_TEXTURE_UNITS, limits.maxBatchableTextures);
    // PixiJS still assumes that the empty texture is bound as in the old context. It would show as black, too.
    texture.resetState();
  };
  contextChange();
  // PixiJS determines the limits again for each new context.
  runners.contextChange.add({ contextChange });
}

/** The display in a browser. */
export class PixiDisplay implements Display {
  readonly renderer: WebGLRenderer<HTMLCanvasElement>;
  readonly emptyTexture = Texture.EMPTY;
  density = 2;
  scale = 1;
  readonly #textures = new Map<string, Texture>();
  /** Recoloured versions that are being created, by texture key. */
  readonly #recolouring = new Map<string, Promise<void>>();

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
      // The game handles touches itself and uses no filters.
      skipExtensionImports: true,
    });
    limitTextureUnits(renderer);
    return new PixiDisplay(renderer);
  }

  get canvas(): HTMLCanvasElement {
    return this.renderer.canvas;
  }

  createContainer = (): Container => new Container();
  createSprite = (): Sprite => new Sprite(Texture.EMPTY);
  createNineSlice = (): NineSliceSprite => new NineSliceSprite(Texture.EMPTY);
  createMask = (): Graphics => new Graphics();

  /** Uploads each page as soon as it has arrived, so that showing it for the first time causes no stutter. */
  async loadPage(
    address: string,
    { mipmaps, lowPriority }: PageOptions,
    progress: (share: number) => void,
  ): Promise<void> {
    if (sources.has(address)) return;
    const response = await fetchFile(address, { priority: lowPriority ? 'low' : 'auto' });
    const file = await withProgress(response, progress).blob();
    const page = new AtlasPage(file, await decode(file), mipmaps);
    sources.set(address, page);
    this.renderer.texture.initSource(page);
  }

  unload(address: string): void {
    sources.get(address)?.freeTexture();
  }

  texture(frame: Frame, variant?: Variant, changed: () => void = () => {}): Texture {
    const key = variant ? `${frame.name}|${variant}` : frame.name;
    const known = this.#textures.get(key);
    if (known) return known;
    const source = sources.get(frame.page);
    if (!source) return this.emptyTexture;
    if (variant) {
      void this.#recolour(key, frame, variant).then(changed);
      return variant === 'grey' ? this.texture(frame) : this.emptyTexture;
    }
    return this.#addTexture(key, frame, source, new Rectangle(frame.x, frame.y, frame.w, frame.h));
  }

  #addTexture(key: string, frame: Frame, source: TextureSource, place: Rectangle): Texture {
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

  /** Creates a recoloured version only once, even if several sprites ask for it at the same time. */
  #recolour(key: string, frame: Frame, variant: Variant): Promise<void> {
    const known = this.#recolouring.get(key);
    if (known) return known;
    const ready = recolour(frame, variant)
      .then((source) => {
        this.#addTexture(key, frame, source, new Rectangle(0, 0, frame.w, frame.h));
      })
      // If it has failed, allow another attempt.
      .finally(() => this.#recolouring.delete(key));
    this.#recolouring.set(key, ready);
    return ready;
  }

  canvasTexture(canvas: HTMLCanvasElement | OffscreenCanvas, density: number): Texture {
    // Don't use a `CanvasSource`: it sets the size of the canvas again, and if that is rounded differently, the canvas
    // is cleared.
    return new Texture({ source: new ImageSource({ resource: canvas, resolution: density }) });
  }

  subTexture(texture: Texture, x: number, width: number, density: number): Texture {
    return new Texture({
      source: texture.source,
      frame: new Rectangle(x / density, 0, width / density, texture.frame.height),
    });
  }
}
