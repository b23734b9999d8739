import type { RoadRecord } from '../core/records.ts';
import { Node } from '../engine/node.ts';
import { Ground } from '../ui/field/ground.ts';
import { SCALE } from './core/constants.ts';
import { groundLook, palaceGate } from './ground.ts';

/** The player's match field outside of a battle: ground, road and palace. */
export class RoadField extends Node {
  /** Uses the coordinates of the unscaled grid. */
  readonly floor = new Node('floor');
  readonly ground: Ground;

  constructor() {
    super('field');
    const plate = this.add(new Node('plate'));
    this.add(this.floor);
    this.floor.scale = SCALE;
    this.ground = this.floor.add(new Ground(plate));
    this.floor.add(palaceGate());
  }

  showRoad(road: RoadRecord): void {
    this.ground.draw(groundLook(road));
  }
}
