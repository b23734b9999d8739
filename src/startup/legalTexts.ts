import { resManager } from '../core/resManager.ts';
import { sells } from '../core/selling.ts';
import { type LegalText, privacyPolicy, userAgreement } from '../data/legal.ts';
import { loadLateFonts } from '../engine/fonts.ts';
import type { Stage } from '../engine/stage.ts';
import { channelOf } from '../host/channel.ts';
import { host } from '../host/index.ts';
import { kit, ownKit, useTextView } from '../host/kit.ts';
import { leavesDevice } from '../host/services.ts';
import { matchesHaveServer } from '../settings.ts';
import { TextView } from '../ui/textView.ts';
import { ageHint } from './helpTexts.ts';

/** Opens a text above whatever scene plays; hasty taps ask for one. */
export async function openText(stage: Stage, { title, sections }: LegalText): Promise<void> {
  const { scene } = stage;
  // The paper belongs to the game's pictures, and its lines break as its own letters do: who asks early waits for both.
  const paper = await resManager.bundle('game');
  await loadLateFonts('fonts/');
  if (!paper || !scene || scene.destroyed) return;
  if (scene.children.some((child) => child instanceof TextView)) return;
  const view = scene.add(new TextView(title, sections));
  view.onClosed(() => view.destroy());
  view.open();
}

/** The legal texts, wherever they are asked for. */
export function offerLegalTexts(stage: Stage): void {
  const texts = [
    () => {
      const advertising = kit.showVideo !== ownKit.showVideo;
      const services = `${leavesDevice()}${advertising ? '播放视频时，广告平台会收到它需要的数据。' : ''}`;
      return privacyPolicy({ matches: matchesHaveServer(), services, advertising });
    },
    () => userAgreement(sells(), channelOf(host).hardYouth),
    () => ageHint(sells()),
  ];
  useTextView((kind) => void openText(stage, texts[kind]()));
}
