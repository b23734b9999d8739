import { placeInGrid } from '../../engine/grid.ts';
import { custom, group, label, sprite } from '../../engine/tree.ts';
import { Button, MAIN } from '../../ui/button.ts';
import { NodeGrid } from '../../ui/nodeGrid.ts';
import { OrdinaryCannonCell } from '../../ui/ordinaryCannonCell.ts';
import { onPanel, Popup } from '../../ui/popup.ts';
import { Price } from '../../ui/price.ts';
import { COLOUR, onPaper } from '../../ui/style.ts';
import { MedalDisc } from './medalButton.ts';

/** Number of ordinary cannons of each type. */
const CANNONS = 12;
const COLUMNS = 4;
const STEP = [152, 130] as const;

/** The bonus of the medal at one level: what it increases, and by how much. */
const bonus = <Name extends string>(name: Name, caption: string, x: number) =>
  group(
    '',
    { x },
    label('', caption, onPaper(24, COLOUR.secondary), { y: 38 }),
    label(`${name}Effect`, '', onPaper(25), { y: 2 }, { fitWidth: 220 }),
    label(`${name}Value`, '', onPaper(38, COLOUR.positive), { y: -38 }),
  );

/** Popup that buys a medal's next level: current and next bonus, and the cannons that still lack research levels. */
export const medalUpgradeLayout = () =>
  onPanel(
    'fastNode',
    new Popup({ width: 690, height: 1100, title: '快速升级' }),
    custom('medal', new MedalDisc(150), { x: -210, y: 416 }),
    label('name', '', onPaper(40), { x: -110, y: 444 }, { align: 'left' }),
    label('level', '', onPaper(28, COLOUR.secondary), { x: -110, y: 394 }, { align: 'left' }),
    sprite(
      '',
      'ui/row',
      { y: 246, width: 610, height: 150 },
      bonus('now', '当前效果', -160),
      sprite('', 'ui/next', { scale: 1.5 }),
      bonus('next', '下一等级', 160),
    ),
    label('', '离下一级还需以下炮台', onPaper(28), { y: 140 }),
    custom('cells', new NodeGrid(CANNONS, COLUMNS, STEP, () => new OrdinaryCannonCell()), { y: -82 }),
    custom('cost', new Price('icon/gold', '', { label: 330 }), { y: -332 }),
    custom('lvUp', new Button('一键升级', { ...MAIN, sound: null }), { y: -426 }),
  );

/** Rearranges the visible cells without gaps. */
export const arrangeCells = ({ cells }: Pick<MedalUpgradeParts, 'cells'>): void =>
  placeInGrid(
    cells.items.filter((cell) => cell.active),
    COLUMNS,
    ...STEP,
  );

type MedalUpgradeParts = ReturnType<typeof medalUpgradeLayout>['parts'];
