import { ExtensionType, type GlTexture, ImageSource } from 'pixi.js';

/** Seconds to keep decoded pixels. Several pictures of a page are often recoloured in a row. */
const PIXELS_LIFETIME = 1;

export const decode = (file: Blob): Promise<ImageBitmap> =>
  createImageBitmap(file, { premultiplyAlpha: 'premultiply' });

/**
 * An atlas page as a PixiJS texture source. Its pixels are only on the graphics card, because phones close games that
 * use too much memory. Main memory keeps the compressed file, which is decoded again when needed.
 */
export class AtlasPage extends ImageSource {
  readonly #file: Blob;
  /** Decoded pixels that wait to be uploaded to the graphics card. */
  #pendingUpload: ImageBitmap | undefined;
  #pixels: Promise<ImageBitmap> | undefined;

  constructor(file: Blob, bitmap: ImageBitmap, mipmaps: boolean) {
    const { width, height } = bitmap;
    super({ width, height, alphaMode: 'premultiplied-alpha', autoGenerateMipmaps: mipmaps });
    this.uploadMethodId = pageUploader.id;
    // Otherwise PixiJS would free the texture after a minute without drawing, and the picture would be missing at first
    // when it is shown again.
    this.autoGarbageCollect = false;
    this.#file = file;
    this.#pendingUpload = bitmap;
  }

  /**
   * Uploads the pixels. After a lost graphics context they are gone, and the page is empty until it is decoded again.
   */
  upload({ target, internalFormat, format, type }: GlTexture, gl: WebGL2RenderingContext): void {
    const bitmap = this.#pendingUpload;
    this.#pendingUpload = undefined;
    if (bitmap) {
      gl.texImage2D(target, 0, internalFormat, format, type, bitmap);
      bitmap.close();
    } else {
      gl.texImage2D(target, 0, internalFormat, this.pixelWidth, this.pixelHeight, 0, format, type, null);
      void this.#decodeAgain();
    }
  }

  async #decodeAgain(): Promise<void> {
    this.#pendingUpload = await decode(this.#file);
    this.update();
  }

  /** Returns the decoded pixels, which are closed after `PIXELS_LIFETIME` seconds. */
  pixels(): Promise<ImageBitmap> {
    this.#pixels ??= decode(this.#file).then(
      (bitmap) => {
        setTimeout(() => {
          this.#pixels = undefined;
          bitmap.close();
        }, PIXELS_LIFETIME * 1000);
        return bitmap;
      },
      (error) => {
        // Let the next call try again.
        this.#pixels = undefined;
        throw error;
      },
    );
    return this.#pixels;
  }

  /** Frees the graphics memory. The page is uploaded again when it is next drawn. */
  freeTexture(): void {
    this.#pendingUpload?.close();
    this.#pendingUpload = undefined;
    this.unload();
  }
}

/** PixiJS extension that uploads these pages. */
export const pageUploader = {
  id: 'page',
  extension: { type: ExtensionType.TextureUploaderWebGL, name: 'page' },
  upload: (page: AtlasPage, texture: GlTexture, gl: WebGL2RenderingContext): void => page.upload(texture, gl),
};
