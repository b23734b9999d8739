import type { GameApi } from '../../contracts/battlePage.ts';
import { PlayerInfo } from '../../singletons.ts';
import { FlightTarget } from '../../ui/flightTarget.ts';
import type { BattlePage } from '../battlePage.ts';
import { updateCreazy } from '../boosts/creazyState.ts';
import type { PaoDetails } from '../details/paoDetails.ts';
import type { FightMode } from '../modes/fightMode.ts';
import type { ForgeMode } from '../modes/forgeMode.ts';
import type { FormationEditor } from '../modes/formationEditor.ts';
import { getPaoById } from '../rules/board.ts';
import { DefeatFlash } from './defeatFlash.ts';
import { checkIsNewPao } from './newKinds.ts';
import { Rewards } from './rewards.ts';

interface Modes {
  editor: FormationEditor;
  forgeMode: ForgeMode;
  fightMode: FightMode;
}

/** Returns the methods of `game` that the parts of the battle page implement for other features. */
export function gameMethods(page: BattlePage, details: PaoDetails, { editor, forgeMode, fightMode }: Modes) {
  const { flyNode, leftMenu, menuBtn } = page;
  const rewards = new Rewards(flyNode, new FlightTarget(() => menuBtn.toWorld(), menuBtn));
  const defeat = new DefeatFlash(flyNode);
  return {
    checkIsNewPao,
    updateCreazy,
    getPaoById: (serial) => getPaoById(PlayerInfo.boxData, serial),
    addMoney: (amount, from, kind) => (kind ? rewards.dropGift(from) : rewards.addMoney(amount, from)),
    getGiftAct: (gains, options) => rewards.show(gains, options),
    hideUntilLanded: (gains) => rewards.hideUntilLanded(gains),
    inFlight: (currency) => rewards.inFlight(currency),
    showDieRed: () => defeat.show(),
    leftWindowIn: (sound, mode) => (mode === 'turnPage' ? leftMenu.close() : leftMenu.slideIn(sound)),
    leftWindowOut: (sound) => leftMenu.slideOut(sound),
    showPaoDetails: (piece, record) => details.show(piece, record),
    hidePaoDetails: () => details.hide(),
    editMap: () => editor.open(),
    openForge: (make) => forgeMode.open(make),
    closeForge: () => forgeMode.close(),
    openFight: (plan, frame) => fightMode.open(plan, frame),
    closeFight: () => fightMode.close(),
    showBoard: (shown) => fightMode.showBoard(shown),
  } satisfies Partial<GameApi>;
}
