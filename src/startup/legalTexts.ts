import { resManager } from '../core/resManager.ts';
import { sellsForMoney } from '../core/selling.ts';
import { type LegalText, privacyPolicy, userAgreement } from '../data/legal.ts';
import { loadLateFonts } from '../engine/fonts.ts';
import type { Stage } from '../engine/stage.ts';
import { channelOf } from '../host/channel.ts';
import { host } from '../host/index.ts';
import { defaultKit, kit, useTextView } from '../host/kit.ts';
import { privacyNote } from '../host/services.ts';
import { matchesHaveServer } from '../settings.ts';
import { TextPopup } from '../ui/textPopup.ts';
import { ageHint } from './helpTexts.ts';

/** Opens a text on top of the current scene. Only one text opens, even after several quick taps. */
export async function openText(stage: Stage, { title, sections }: LegalText): Promise<void> {
  const { scene } = stage;
  // The text needs pictures of the game bundle and the late fonts, which may still be loading.
  const bundle = await resManager.bundle('game');
  await loadLateFonts('fonts/');
  if (!bundle || !scene || scene.destroyed) return;
  if (scene.children.some((child) => child instanceof TextPopup)) return;
  const view = scene.add(new TextPopup(title, sections));
  view.onClosed(() => view.destroy());
  view.open();
}

/** Tells the kit how to show the legal texts, with the texts for this build, channel and services. */
export function registerLegalTexts(stage: Stage): void {
  const texts = [
    () => {
      const advertising = kit.showVideo !== defaultKit.showVideo;
      const services = `${privacyNote()}${advertising ? '播放视频时，广告平台会收到它需要的数据。' : ''}`;
      return privacyPolicy({ matches: matchesHaveServer(), services, advertising });
    },
    () => userAgreement(sellsForMoney(), channelOf(host).hardForNewPlayers),
    () => ageHint(sellsForMoney()),
  ];
  useTextView((kind) => void openText(stage, texts[kind]()));
}
