import { createGlobal } from '../core/global.ts';
import { startStore } from '../core/playerInfo.ts';
import { atTickEnd, ticking } from '../engine/clock.ts';
import type { Stage } from '../engine/stage.ts';
import { host } from '../host/index.ts';
import { publish } from '../singletons.ts';
import { offerLegalTexts } from './legalTexts.ts';
import { Net } from './net.ts';

/** What every room needs, before the first scene. */
export function startServices(stage: Stage): void {
  publish('Global', createGlobal());
  publish('Net', Net);
  startStore({ storage: host.storage, ticking, atTickEnd, whenLeaving: host.lifecycle.onHide });
  offerLegalTexts(stage);
}
