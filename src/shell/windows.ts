import type { WindowApi } from '../contracts/shell.ts';
import { PAGE } from '../data/pages.ts';
import { bottom, Global, Guide, game, Pay, PlayerInfo, pvpWindow, Research, Stone, Visit } from '../singletons.ts';
import { openPopups } from '../ui/popup.ts';

const isOpen = (window: WindowApi | undefined): boolean => window?.node.active === true;

/** Queued popups come only on the free battle page; during the first game's tutorial they may join it. */
export function battlePageCovered(): boolean {
  if (bottom?.nowPage !== PAGE.battle || openPopups() > 0) return true;
  if (game.editing || game.paoChanging || Global.tiaozhaning) return true;
  if (isOpen(Guide) && !PlayerInfo.userData.firstGame) return true;
  const windows = [
    Visit,
    Stone,
    Pay,
    pvpWindow,
    game.equipWindow,
    game.zhanlingWindow,
    game.tiaozhanWindow,
    game.zhanbuWindow,
  ];
  return windows.some(isOpen) || Research?.detailsNode?.active === true;
}
