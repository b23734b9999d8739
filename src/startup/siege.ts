import { random } from '../core/chance.ts';
import { Component } from '../engine/component.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { tween } from '../engine/tween.ts';

/** A monster that hops on the spot and is squashed for a moment when it is hit. */
export class Monster extends Node {
  constructor(key: string) {
    super();
    const body = new Sprite(`start/monster/${key}`);
    const shadow = this.add(new Sprite('start/shadow'));
    shadow.scale = body.width / 100;
    shadow.y = -body.height * 0.42;
    this.add(body);
    tween(body)
      .wait(random() * 0.3)
      .to(0.14, { y: 5, scaleX: 0.97, scaleY: 1.04 }, 'quadOut')
      .to(0.14, { y: 0, scaleX: 1, scaleY: 1 }, 'quadIn')
      .to(0.09, { scaleX: 1.05, scaleY: 0.95 })
      .to(0.12, { scaleX: 1, scaleY: 1 })
      .repeat()
      .start();
  }

  flinch(): void {
    tween<Node>(this).to(0.06, { scaleX: 1.12, scaleY: 0.86 }).to(0.16, { scaleX: 1, scaleY: 1 }, 'backOut').start();
  }
}

/** Distance from the centre of a cannon's pictures down to the point around which they turn. */
const PIVOT_OFFSET = 12;

/** A cannon on the wall. It has only one shot, which it fires again and again. */
export class Cannon extends Node {
  readonly turret = new Node();
  readonly flash = new Sprite('start/muzzle');
  readonly shot: Sprite;

  constructor(id: number, shot: string) {
    super();
    const layers = ['stand', 'turret', 'emblem'].map((layer) => new Sprite(`start/${id}/${layer}`));
    for (const layer of layers) {
      layer.y = PIVOT_OFFSET;
      this.add(layer);
    }
    this.add(this.turret, 1);
    this.turret.add(this.flash);
    this.turret.add(layers[1]);
    this.flash.y = 74;
    this.flash.scale = 0.5;
    this.flash.active = false;
    this.shot = new Sprite(`start/shot/${shot}`);
    this.shot.anchorY = 0.8;
  }
}

/** Maximum angle in degrees. The pictures look wrong on cannons that turn further. */
const MAX_TURN = 17;

const angleTo = (from: Node, to: Node): number => (Math.atan2(from.x - to.x, to.y - from.y) * 180) / Math.PI;

/** Makes the cannons aim, fire and hit, one after the other. This is only an animation: no monster is ever defeated. */
export class Siege extends Component {
  readonly #cannons: readonly Cannon[];
  readonly #monsters: readonly Monster[];
  readonly #shotLayer: Node;

  constructor(cannons: readonly Cannon[], monsters: readonly Monster[], shotLayer: Node) {
    super();
    this.#cannons = cannons;
    this.#monsters = monsters;
    this.#shotLayer = shotLayer;
  }

  protected override load(): void {
    this.#cannons.forEach((cannon, index) => {
      this.#shotLayer.add(cannon.shot).active = false;
      this.after(0.3 + index * 0.45, () => this.#aim(cannon));
    });
  }

  #aim(cannon: Cannon): void {
    const targets = this.#monsters.filter((monster) => Math.abs(angleTo(cannon, monster)) < MAX_TURN);
    const target = targets[Math.floor(random() * targets.length)];
    const angle = angleTo(cannon, target);
    tween(cannon.turret)
      .to(0.3, { angle }, 'sineInOut')
      .call(() => this.#fire(cannon, target))
      .to(0.05, { y: -6 })
      .to(0.12, { y: 0 })
      .start();
    this.after(2 + random() * 1.5, () => this.#aim(cannon));
  }

  #fire({ turret, flash, shot, x, y, scale }: Cannon, target: Monster): void {
    flash.active = true;
    flash.opacity = 255;
    tween(flash).wait(0.06).to(0.08, { opacity: 0 }).set({ active: false }).start();
    const direction = (turret.angle * Math.PI) / 180;
    const barrelLength = 60 * scale;
    shot.place(x - Math.sin(direction) * barrelLength, y + Math.cos(direction) * barrelLength);
    shot.angle = turret.angle;
    shot.scale = 1;
    shot.active = true;
    const distance = Math.hypot(target.x - shot.x, target.y - shot.y);
    tween(shot)
      .to(distance / 620, { x: target.x, y: target.y, scale: 0.7 })
      .set({ active: false })
      .call(() => this.#hit(target))
      .start();
  }

  #hit(target: Monster): void {
    target.flinch();
    const burst = target.add(new Sprite('start/hit'));
    burst.scale = 0.2;
    burst.angle = random() * 90;
    tween(burst)
      .to(0.1, { scale: 0.65 }, 'quadOut')
      .to(0.12, { opacity: 0 })
      .call(() => burst.destroy())
      .start();
  }
}
