import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { onColour, TEXT } from '../ui/style.ts';

/** A page whose room isn't open yet: its title and a friendly word. */
export function comingPage(title: string, icon: string): Node {
  const page = new Node(title);
  const ribbon = page.add(new Sprite('ui/ribbon'));
  ribbon.width = 460;
  ribbon.y = 330;
  page.add(new Label(title, TEXT.title)).y = 336;
  const panel = page.add(new Sprite('ui/panel'));
  panel.width = 600;
  panel.height = 420;
  panel.y = 40;
  const picture = page.add(new Sprite(icon));
  picture.scale = 150 / (picture.width || 150);
  picture.y = 100;
  page.add(new Label('敬请期待', onColour(44))).y = -70;
  return page;
}
