import type { Bundle } from '../bundle.ts';
import { effects, field, monsters } from './battle.ts';
import { cannons } from './cannons.ts';
import { items } from './items.ts';
import { pages, widgets } from './widgets.ts';

/**
 * What a new player sees in the first minute, except for the rays in the sky. The game waits only for these pictures. A
 * name that ends with "/" stands for all names that begin with it.
 */
const FIRST = `
  page/sky page/ground page/cloud1 page/cloud2 build/ring build/button build/button-down
  floor/ plate road/0 road/1 road/2 road/3 road/4 road/5 stone/ gate portal put range
  101/ 102/ 103/ 104/ bullet/101 bullet/102 bullet/103 bullet/104 muzzle hit/ monster/00 hp/ banner banner/stage
  fx/flash fx/ring fx/star fx/cloud fx/shadow fx/smoke fx/rubble1 fx/rubble2 fx/rubble3
  fx/confetti1 fx/confetti2 fx/confetti3 fx/confetti4
  ui/king ui/bubble ui/capsule ui/next ui/hand ui/instruction
  ui/pixel ui/round-blue ui/round-yellow ui/round-green ui/round-red ui/stagestrip ui/stage ui/stage-on ui/counter
  ui/tab-dark ui/tab-dark-on ui/lock ui/panel-dark ui/cell-empty ui/cell-0 ui/type-0 ui/ribbon ui/pagebar ui/stripe
  ui/pagelight ui/arrow-right ui/bar ui/bar-yellow ui/tip ui/point ui/panel ui/close
  ui/button-green ui/button-green-down ui/button-yellow
  icon/menu icon/crazy icon/rocket icon/party icon/gold icon/diamond icon/gear icon/trophy icon/research icon/trials
  icon/store icon/hammer icon/boss
`
  .trim()
  .split(/\s+/);

const isFirst = (name: string): boolean =>
  FIRST.some((first) => (first.endsWith('/') ? name.startsWith(first) : name === first));

/** All pictures of the battle page and its popups. */
export const gameBundle = (): Bundle => {
  const pictures: Bundle = {
    ...cannons(),
    ...field(),
    ...monsters(),
    ...effects(),
    ...items(),
    ...widgets(),
    ...pages(),
  };
  for (const [name, picture] of Object.entries(pictures)) picture.late = !isFirst(name);
  return pictures;
};
