import { custom, digits, group, label, sprite } from '../../engine/tree.ts';
import { Capsule } from '../../ui/capsule.ts';
import { CLOSE_POSITION, CONTENT_WIDTH, type ScreenArea } from '../../ui/fullScreenWindow.ts';
import { PieceView } from '../../ui/pieceView.ts';
import { arrangePodium, podium } from '../../ui/podium.ts';
import { RoundButton } from '../../ui/roundButton.ts';
import { SkillIcon } from '../../ui/skillIcon.ts';
import { StarRow } from '../../ui/starRow.ts';
import { COLOUR, onColour, TEXT } from '../../ui/style.ts';
import { panelTabs } from '../../ui/tabs.ts';

/** Scale of the cannon on the podium, relative to its size on the field. */
export const CANNON_SCALE = 2.15;

/** An attribute of the cannon: a small caption above a large value. */
const stat = <Name extends string>(name: Name, caption: string, x: number) =>
  group(
    '',
    { x },
    label('', caption, onColour(22, COLOUR.diamond), { y: 20 }),
    label(name, '', onColour(32, COLOUR.gold), { y: -14 }, { fitWidth: 190 }),
  );

/**
 * The upgrade screen of a star cannon. The upper half shows the cannon on a podium between its skills, the lower half
 * has four tabs with upgrades. The talent and orb tabs show a gem or an orb on the podium instead of the cannon.
 */
export const starCannonLayout = () =>
  group(
    'hall',
    {},
    sprite('sky', 'hall/sky'),
    sprite('rays', 'page/rays', { opacity: 150 }),
    // Origin: centre of the podium's top.
    group(
      'stageNode',
      {},
      ...podium(),
      group(
        'shown',
        { y: 104 },
        custom('cannon', new PieceView(), { scale: CANNON_SCALE }),
        // Replaces the cannon on some tabs: a gem, or an orb with its beast.
        sprite('picture', '', {}, sprite('beast', '', { scale: 1.05 })),
      ),
      custom('level', new Capsule('', { width: 190, height: 46 }), { y: -52 }),
      group(
        'skillsNode',
        {},
        custom('mainSkill', new SkillIcon('主 技 能'), { x: -304, y: 178 }),
        custom('levelBonus', new SkillIcon('被 动'), { x: -304, y: 34 }),
        custom('talent', new SkillIcon('天 赋'), { x: 304, y: 178 }),
        custom('orb', new SkillIcon('法 球'), { x: 304, y: 34 }),
      ),
      group(
        'pagingNode',
        {},
        sprite('left', 'ui/arrow-left', { x: -196, y: -52 }),
        sprite('right', 'ui/arrow-right', { x: 196, y: -52 }),
        digits('page', '', onColour(24, COLOUR.diamond), { y: -94 }),
      ),
    ),
    // Origin: centre of the screen's upper edge, below the safe-area inset.
    group(
      'topNode',
      {},
      sprite('', 'ui/ribbon', { y: -60, width: 500 }),
      group(
        'title',
        { y: -54 },
        sprite('type', 'ui/type-0', { x: -160, scale: 1.3 }),
        label('name', '', TEXT.title, { x: 14 }, { fitWidth: 300 }),
      ),
      custom('stars', new StarRow(1, true), { y: -136, scale: 1.15 }),
      custom('help', new RoundButton('icon/help', { size: 76 }), { x: -322, y: -56 }),
      sprite('close', 'ui/close', CLOSE_POSITION),
    ),
    // Origin: centre of the panel's upper edge.
    group(
      'panelNode',
      {},
      sprite(
        'stats',
        'ui/card-blue',
        { y: 140, width: CONTENT_WIDTH, height: 100 },
        stat('damage', '伤害', -246),
        stat('critRate', '暴击率', -40),
        stat('critDamage', '暴击伤害', 148),
        custom('attr', new RoundButton('icon/search', { size: 70, colour: 'yellow' }), { x: 298, y: 4 }),
      ),
      custom('tabs', panelTabs(['升级', '升星', '镶嵌', '法球']), { y: 31 }),
      sprite('panel', 'ui/panel-dark', { anchorY: 1, width: 730, height: 760 }),
      /** Holds the page of the selected tab. */
      group('pageNode', {}),
    ),
    group('popupNode', {}),
  );

export type StarCannonParts = ReturnType<typeof starCannonLayout>['parts'];

/** Space reserved above and below the podium, and the minimum height for the podium itself. */
const PODIUM_SPACE = { above: 160, below: 196, minHeight: 378 };
/** Space below the podium on pages without attributes and tabs. */
const BELOW_WITHOUT_STATS = 30;

/** Arranges the parts. `withStats` tells whether the page shows the cannon's attributes and the tabs. */
export const arrangeStarCannon = (parts: StarCannonParts, space: ScreenArea, withStats: boolean): void =>
  arrangePodium(parts, space, withStats ? PODIUM_SPACE : { ...PODIUM_SPACE, below: BELOW_WITHOUT_STATS });

/**
 * Shows a picture on the podium instead of the cannon, with an optional second one on it. Without a picture, the cannon
 * returns.
 */
export function showOnPodium(parts: StarCannonParts, picture = '', beast = ''): void {
  parts.picture.picture = picture;
  parts.beast.picture = beast;
  for (const part of [parts.cannon, parts.skillsNode, parts.pagingNode, parts.stats]) part.active = !picture;
}
