import { ExtensionType, type GlTexture, ImageSource } from 'pixi.js';

/** Seconds that pixels stay at hand: who wants some of a page mostly wants more. */
const AT_HAND = 1;

export const decoded = (picture: Blob): Promise<ImageBitmap> =>
  createImageBitmap(picture, { premultiplyAlpha: 'premultiply' });

/**
 * A page of pictures. Its pixels lie on the graphics card alone, here only the small file they came in: phones close
 * games that hold both. What needs them again unpacks them anew.
 */
export class Page extends ImageSource {
  readonly #picture: Blob;
  /** On its way to the card. */
  #fresh: ImageBitmap | undefined;
  #pixels: Promise<ImageBitmap> | undefined;

  constructor(picture: Blob, bitmap: ImageBitmap, shrinks: boolean) {
    const { width, height } = bitmap;
    super({ width, height, alphaMode: 'premultiplied-alpha', autoGenerateMipmaps: shrinks });
    this.uploadMethodId = pageUploader.id;
    // It would be taken off the card after a minute unseen, and be missing when it shows again.
    this.autoGarbageCollect = false;
    this.#picture = picture;
    this.#fresh = bitmap;
  }

  /** After a lost graphics context the page is empty until it is unpacked again. */
  upload({ target, internalFormat, format, type }: GlTexture, gl: WebGL2RenderingContext): void {
    const bitmap = this.#fresh;
    this.#fresh = undefined;
    if (bitmap) {
      gl.texImage2D(target, 0, internalFormat, format, type, bitmap);
      bitmap.close();
    } else {
      gl.texImage2D(target, 0, internalFormat, this.pixelWidth, this.pixelHeight, 0, format, type, null);
      void this.#renew();
    }
  }

  async #renew(): Promise<void> {
    this.#fresh = await decoded(this.#picture);
    this.update();
  }

  /** Its pixels, for a moment. */
  pixels(): Promise<ImageBitmap> {
    this.#pixels ??= decoded(this.#picture).then(
      (bitmap) => {
        setTimeout(() => {
          this.#pixels = undefined;
          bitmap.close();
        }, AT_HAND * 1000);
        return bitmap;
      },
      (error) => {
        // The next one who asks tries again.
        this.#pixels = undefined;
        throw error;
      },
    );
    return this.#pixels;
  }

  /** Frees the card until somebody draws it again. */
  leave(): void {
    this.#fresh?.close();
    this.#fresh = undefined;
    this.unload();
  }
}

export const pageUploader = {
  id: 'page',
  extension: { type: ExtensionType.TextureUploaderWebGL, name: 'page' },
  upload: (page: Page, texture: GlTexture, gl: WebGL2RenderingContext): void => page.upload(texture, gl),
};
