import type { SkinKind } from '../core/records.ts';
import { boxsMap } from '../singletons.ts';

/** Shows the chosen skin of a kind. A new road may need the field to be laid anew. */
export function setGamePf(kind: SkinKind, refresh = false): void {
  if (kind === 'fk') boxsMap.setSkin_fk();
  else if (kind === 'stone') boxsMap.setSkin_stone();
  else if (kind === 'road' && refresh) boxsMap.initMap();
  else if (kind === 'road') boxsMap.setSkin_road();
}
