/** Where one part of the game fails, it is told here, and all others go on. */
type Listener = (error: unknown) => void;

/** A part that fails at every tick has nothing new to say. */
const told = new Set<string>();
const MOST = 100;

const toConsole: Listener = (error) => {
  const text = error instanceof Error ? (error.stack ?? error.message) : String(error);
  if (told.has(text) || told.size >= MOST) return;
  told.add(text);
  console.error(error);
};

export let failed = toConsole;

/** Whatever becomes of it, its caller goes on. */
export function guarded(action: () => void): void {
  try {
    action();
  } catch (error) {
    failed(error);
  }
}

/** Tests want to hear of it at once: what their listener throws ends the tick. */
export function onFailure(listener: Listener = toConsole): void {
  failed = listener;
}
