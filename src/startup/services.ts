import { createGlobal } from '../core/global.ts';
import { startStore } from '../core/playerInfo.ts';
import { atTickEnd, ticking } from '../engine/clock.ts';
import { host } from '../host/index.ts';
import { publish } from '../singletons.ts';
import { Net } from './net.ts';

/** What every room needs, before the first scene. */
export function startServices(): void {
  publish('Global', createGlobal());
  publish('Net', Net);
  startStore({ storage: host.storage, ticking, atTickEnd, whenLeaving: host.lifecycle.onHide });
}
