import type { RoadRecord } from '../../core/records.ts';
import { matchGround } from '../../data/matches.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { cellPlace, Ground } from '../../ui/field/ground.ts';
import { SCALE } from '../core/constants.ts';
import { groundLook } from '../ground.ts';

/** The player's own field while nobody fights on it: the ground, his road, and the palace at its end. */
export class RoadField extends Node {
  /** Its coordinates are those of the unscaled grid. */
  readonly floor = new Node('floor');
  readonly ground: Ground;

  constructor() {
    super('field');
    const plate = this.add(new Node('plate'));
    this.add(this.floor);
    this.floor.scale = SCALE;
    this.ground = this.floor.add(new Ground(plate));
    const gate = this.floor.add(new Sprite('gate'));
    gate.anchorY = 0.1;
    const { x, y } = cellPlace({ layout: matchGround }, matchGround.end);
    gate.place(x, y - 50);
  }

  show(road: RoadRecord): void {
    this.ground.draw(groundLook(road));
  }
}
