import { shootAt } from './cannonBullet.ts';
import { MUZZLE, PIVOT_DEPTH } from './constants.ts';
import { angleOf } from './geometry.ts';
import type { Cannon, Gun } from './gun.ts';
import type { Battle, Monster } from './model.ts';
import { chooseTarget, isInRange } from './targeting.ts';

/**
 * Returns the length of one of the three parts of a recoil, in steps. At higher game speeds, which run `extraSteps` per
 * tick, it is shorter.
 */
function recoilUnit(interval: number, extraSteps: number): number {
  const seconds = Math.min(0.06, Math.floor((interval / 60) * (100 / 3)) / 100);
  return Math.max(1, Math.round(Math.round(60 * seconds) / (1 + extraSteps)));
}

/** Points the barrel at a monster. */
export function turnTo(battle: Battle, cannon: Cannon, target: Monster): void {
  const { gun } = cannon;
  const { scale } = battle.field;
  const pivotY = cannon.py - PIVOT_DEPTH * scale;
  const dx = target.x - cannon.px;
  const dy = target.y - pivotY;
  const distance = Math.sqrt(dx * dx + dy * dy) || 1;
  gun.dirX = dx / distance;
  gun.dirY = dy / distance;
  gun.muzzleX = cannon.px + gun.dirX * MUZZLE * scale;
  gun.muzzleY = pivotY + gun.dirY * MUZZLE * scale;
  cannon.aim = angleOf(dx, dy) - 90;
}

function shoot(battle: Battle, cannon: Cannon, target: Monster): void {
  const { skill } = cannon.gun;
  if (skill.shoot) skill.shoot(battle, cannon, target);
  else shootAt(battle, cannon, target);
  battle.events.fired(cannon);
}

export function endRecoil(cannon: Cannon): void {
  cannon.gun.recoil = 0;
}

function stepRecoil(battle: Battle, cannon: Cannon, gun: Gun): void {
  const { recoil, aimedAt } = gun;
  if (gun.recoilTime < 3 * recoil) {
    gun.recoilTime++;
    return;
  }
  endRecoil(cannon);
  if (gun.skill.firesWithoutTarget || (aimedAt && !aimedAt.die && aimedAt === cannon.target))
    shoot(battle, cannon, aimedAt!);
  // Start the next recoil in the next step, not in this one.
  if (gun.time >= cannon.interval) gun.time = cannon.interval - 1;
}

function fire(battle: Battle, cannon: Cannon, gun: Gun): void {
  const { skill } = gun;
  const { target } = cannon;
  gun.time = 0;
  if (!target || target.die) return;
  if (skill.fireInstantly) {
    skill.fireInstantly(battle, cannon);
    return;
  }
  turnTo(battle, cannon, target);
  if (gun.recoil > 0) {
    // The firing interval is shorter than the recoil: fire the pending shot before the next recoil starts.
    endRecoil(cannon);
    shoot(battle, cannon, target);
    // Except during a burst, such a cannon waits for the next interval before it starts another recoil.
    if (skill.restartsOnBurst && gun.burst === 0) return;
    if (target.die || !isInRange(cannon, target)) {
      cannon.target = undefined;
      return;
    }
  }
  gun.recoil = recoilUnit(cannon.interval, battle.env.doubleSpeed);
  gun.recoilTime = 0;
  gun.aimedAt = target;
}

function stepCooldown(battle: Battle, cannon: Cannon, gun: Gun): void {
  gun.cooldown--;
  if (gun.cooldown > 0) return;
  gun.skill.onCooldownEnd?.(battle, cannon);
  if (!gun.skill.restartsOnBurst) gun.cooldown = gun.fullCooldown;
}

/** Runs one step of a cannon. */
export function stepCannon(battle: Battle, cannon: Cannon): void {
  const { gun } = cannon;
  if (gun.recoil > 0) stepRecoil(battle, cannon, gun);
  if (gun.recoil === 0) cannon.target = chooseTarget(battle, cannon);
  cannon.holdTime = cannon.target ? 0 : cannon.holdTime + 1;
  gun.skill.onStep?.(battle, cannon);
  if (gun.time >= cannon.interval) fire(battle, cannon, gun);
  gun.time++;
  if (gun.cooldown > 0) stepCooldown(battle, cannon, gun);
}
