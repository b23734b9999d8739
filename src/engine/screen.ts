import { useDisplay } from './display.ts';
import { runSafely } from './failures.ts';
import { paintLabels } from './label.ts';
import { PixiDisplay } from './pixi.ts';
import { Stage } from './stage.ts';

/** Maximum number of pixels per design unit. A higher resolution costs much time and is hardly visible. */
const MAX_DENSITY = 2;

/** Time for painting new texts in one frame, in ms. */
const PAINT_BUDGET_MS = 6;

/** Shows a stage on a canvas: renders it and passes on pointer events. */
export class Screen {
  readonly stage: Stage;
  readonly display: PixiDisplay;
  #canvas: HTMLCanvasElement;
  #lastFrame = 0;
  #running = false;
  /** The stage has changed since it was last drawn. */
  #needsDraw = true;

  private constructor(canvas: HTMLCanvasElement, display: PixiDisplay) {
    this.#canvas = canvas;
    this.display = display;
    useDisplay(display);
    this.stage = new Stage(canvas.clientWidth, canvas.clientHeight);
    this.#resize();
    addEventListener('resize', () => this.#resize());
    this.#listenForInput();
  }

  static async open(canvas: HTMLCanvasElement): Promise<Screen> {
    return new Screen(canvas, await PixiDisplay.open(canvas));
  }

  #resize(): void {
    const { clientWidth, clientHeight } = this.#canvas;
    if (!clientWidth || !clientHeight) return;
    this.stage.resize(clientWidth, clientHeight);
    const unit = clientWidth / this.stage.root.width;
    const density = Math.min(devicePixelRatio * unit, MAX_DENSITY);
    this.display.scale = unit;
    this.display.density = Math.max(1, density);
    this.display.renderer.resize(clientWidth, clientHeight, density / unit);
    const view = this.stage.root.rootView!;
    view.scale.set(unit);
    view.position.set(clientWidth / 2, clientHeight / 2);
    this.#needsDraw = true;
  }

  #listenForInput(): void {
    const canvas = this.#canvas;
    const { touches, root } = this.stage;
    const { display } = this;
    /** Converts the position of an event to the root's coordinates. */
    const positionOf = (event: MouseEvent): [number, number] => {
      const box = canvas.getBoundingClientRect();
      const x = (event.clientX - box.left) / display.scale - root.width / 2;
      const y = root.height / 2 - (event.clientY - box.top) / display.scale;
      return [x, y];
    };
    canvas.addEventListener('pointerdown', (event) => {
      canvas.setPointerCapture?.(event.pointerId);
      touches.start(event.pointerId, ...positionOf(event), event.isPrimary);
    });
    canvas.addEventListener('pointermove', (event) => touches.move(event.pointerId, ...positionOf(event)));
    canvas.addEventListener('pointerup', (event) => {
      touches.move(event.pointerId, ...positionOf(event));
      touches.end(event.pointerId);
    });
    for (const type of ['pointercancel', 'lostpointercapture'] as const) {
      canvas.addEventListener(type, (event) => touches.cancel(event.pointerId));
    }
    canvas.addEventListener('wheel', (event) => touches.wheel(...positionOf(event), event.deltaY / display.scale), {
      passive: true,
    });
    canvas.addEventListener('contextmenu', (event) => event.preventDefault());
  }

  /**
   * Draws the stage. Texts that can't be painted within `paintBudget` ms follow in the next frames; by default all are
   * painted.
   */
  draw(paintBudget?: number): void {
    this.#needsDraw = false;
    paintLabels(paintBudget);
    this.display.renderer.render(this.stage.root.rootView!);
  }

  run(): void {
    if (this.#running) return;
    this.#running = true;
    this.#lastFrame = performance.now();
    const frame = (now: number) => {
      if (!this.#running) return;
      requestAnimationFrame(frame);
      // After a long pause, continue where the game stopped instead of catching up.
      const seconds = Math.min(0.25, Math.max(0, (now - this.#lastFrame) / 1000));
      this.#lastFrame = now;
      // Run both, even if the first one throws.
      runSafely(() => {
        if (this.stage.advance(seconds)) this.#needsDraw = true;
      });
      // Draw only after a tick: many displays refresh more often.
      if (this.#needsDraw) runSafely(() => this.draw(PAINT_BUDGET_MS));
    };
    requestAnimationFrame(frame);
  }

  pause(): void {
    this.#running = false;
  }
}
