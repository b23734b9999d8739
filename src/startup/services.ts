import { createGlobal } from '../core/global.ts';
import { startPlayerInfo } from '../core/playerInfo.ts';
import { after, atTickEnd, ticking } from '../engine/clock.ts';
import type { Stage } from '../engine/stage.ts';
import { host } from '../host/index.ts';
import { addToSaveCopy } from '../host/saveCopy.ts';
import { publish } from '../singletons.ts';
import { registerLegalTexts } from './legalTexts.ts';
import { Net } from './net.ts';
import { showTakenOver } from './takenOver.ts';

/** Publishes the services that all features need. Called before the first scene. */
export function startServices(stage: Stage): void {
  publish('Global', createGlobal());
  publish('Net', Net);
  const info = startPlayerInfo({
    storage: host.storage,
    ticking,
    atTickEnd,
    whenLeaving: host.lifecycle.onHide,
    onStored: addToSaveCopy,
    onWriteFailed: () => host.overlay.toast('存储空间不足，进度暂时无法保存'),
    onTakenOver: () => after(0, () => showTakenOver(stage)),
  });
  // A finger that was on the screen is gone when the player returns.
  host.lifecycle.onHide(() => stage.touches.cancelAll());
  host.lifecycle.onShow(() => info.isTakenOver() && host.restart());
  registerLegalTexts(stage);
}
