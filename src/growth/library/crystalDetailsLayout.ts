import { custom, group, label, sprite } from '../../engine/tree.ts';
import { Button } from '../../ui/button.ts';
import { TINT } from '../../ui/capsule.ts';
import { CrystalCell } from '../../ui/crystalCell.ts';
import { onPanel, Popup } from '../../ui/popup.ts';
import { COLOUR, onColour, onPaper } from '../../ui/style.ts';

/** A line with a set bonus and the number of crystals that it needs. */
const setLine = <Name extends string>(name: Name, y: number, pieces: string) =>
  group(
    '',
    { y },
    sprite(`${name}Tag`, 'ui/capsule', { x: -190, width: 132, height: 40 }, label('', pieces, onColour(23))),
    label(name, '', onPaper(27), { x: -106 }, { align: 'left', fitWidth: 370 }),
  );

/** Tag colours of active and inactive set bonuses. */
export const SET_TINT = { on: TINT.green, off: 0xc9b08a } as const;

/** Popup with the details of a crystal. The buttons are only shown for a crystal that a cannon wears. */
export const crystalDetailsLayout = () =>
  onPanel(
    'detailNode',
    new Popup({ width: 640, height: 760, title: '灵魂晶体1' }),
    custom('crystal', new CrystalCell(168), { x: -184, y: 210 }),
    label('kind', '', onPaper(29), { x: -76, y: 266 }, { align: 'left' }),
    label('quality', '', onPaper(29), { x: -76, y: 216 }, { align: 'left' }),
    label('effect', '', onPaper(31), { x: -76, y: 162 }, { align: 'left', fitWidth: 360, marked: true }),
    sprite('', 'ui/row', { y: -40, width: 566, height: 270 }),
    label('setTitle', '【套装属性】', onPaper(29), { y: 62 }),
    setLine('set2', 8, '二件激活'),
    setLine('set3', -52, '三件激活'),
    setLine('set4', -112, '四件激活'),
    label('stock', '', onPaper(28, COLOUR.secondary), { y: -216 }),
    group(
      'change',
      { y: -280, active: false },
      custom('takeOffBtn', new Button('脱装', { colour: 'blue', width: 240, height: 100 }), { x: -130 }),
      custom('changeBtn', new Button('换装', { width: 240, height: 100 }), { x: 130 }),
    ),
  );
