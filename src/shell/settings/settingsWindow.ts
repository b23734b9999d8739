import type { WindowKind } from '../../contracts/windows.ts';
import { decodedName } from '../../core/encoding.ts';
import { isOpen } from '../../core/features.ts';
import { defaultPlayerName, playerName } from '../../core/playerName.ts';
import { tip } from '../../core/tip.ts';
import { openingText } from '../../data/features.ts';
import { channel } from '../../host/channel.ts';
import { kit } from '../../host/kit.ts';
import { GameAudio, Main, PlayerInfo } from '../../singletons.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { settingsLayout } from './settingsLayout.ts';

const SWITCHES = ['b_audio', 'b_effect', 'b_sign', 'b_damageHide', 'b_damageHide2', 'b_star'] as const;

function change(name: (typeof SWITCHES)[number], on: boolean): void {
  if (name === 'b_audio') GameAudio?.setAudio(on);
  else if (name === 'b_effect') GameAudio?.setEffect(on);
  else {
    PlayerInfo.gameSet[name] = on;
    PlayerInfo.saveUserData('gameSet');
  }
  if (name === 'b_damageHide' && on) tip('过滤低于怪物血量万分之一的伤害', { timeScale: 2 });
}

export const setNode: WindowKind = {
  bundles: ['shared'],
  button: 'setBtn',
  make() {
    const { node, parts } = settingsLayout();
    const { userData, gameSet } = PlayerInfo;
    for (const name of SWITCHES) {
      parts[name].on = gameSet[name] === true;
      parts[name].changed = (on) => change(name, on);
    }
    const area = `所在区:${decodedName(userData.areaName) || `游戏${userData.area + 1}区`}`;
    [parts.id.text, parts.area.text] = channel.showsPlayerId ? [`我的ID:${userData.id}`, area] : [area, ''];
    parts.edit.active = channel.canRename;
    watchRecords(
      node,
      () => (channel.canRename ? playerName() : defaultPlayerName()),
      (name) => {
        parts.name.text = `游戏昵称：${name}`;
      },
    );
    parts.edit.tapped = () => Main.open('nameEdit');
    parts.signIn.tapped = () => {
      if (!isOpen('signIn')) tip(`签到功能在${openingText('signIn')}`);
      else node.close(() => Main.open({ name: 'sign', turn: 'next' }));
    };
    parts.reset.tapped = () => Main.open('deleteCheck');
    onTap(parts.yinsi, () => kit.showQXTxtNode(0));
    onTap(parts.fuwu, () => kit.showQXTxtNode(1));
    return node;
  },
};
