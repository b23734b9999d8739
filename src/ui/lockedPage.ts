import { type FeatureName, openingText } from '../data/features.ts';
import { custom, group, label, sprite } from '../engine/tree.ts';
import { Ribbon } from './ribbon.ts';
import { onColour } from './style.ts';

/** Creates the placeholder for a page that is still locked. It says which stage unlocks the feature. */
export const lockedPage = (title: string, icon: string, feature: FeatureName) =>
  group(
    'lockNode',
    {},
    custom('', new Ribbon(title), { y: 330 }),
    sprite('', 'ui/panel-dark', { y: 40, width: 600, height: 420 }),
    sprite('', icon, { y: 110, scale: 2.2 }),
    sprite('', 'ui/lock', { x: 70, y: 60, scale: 1.6 }),
    label('', openingText(feature), onColour(44), { y: -70 }),
  ).node;
