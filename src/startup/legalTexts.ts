import { resManager } from '../core/resManager.ts';
import { privacyPolicy, userAgreement } from '../data/legal.ts';
import type { Stage } from '../engine/stage.ts';
import { useTextView } from '../host/kit.ts';
import { TextView } from '../ui/textView.ts';

/** Opens the legal texts above whatever scene plays, wherever they are asked for. */
export function offerLegalTexts(stage: Stage): void {
  let asked = false;
  useTextView(async (kind) => {
    const text = [privacyPolicy, userAgreement][kind];
    if (!text || asked) return;
    asked = true;
    // The paper belongs to the game's pictures: who asks early waits for them.
    const { scene } = stage;
    if ((await resManager.bundle('game')) && scene && !scene.destroyed) {
      const view = scene.add(new TextView(text.title, text.sections));
      view.closed = () => view.destroy();
      view.open();
    }
    asked = false;
  });
}
