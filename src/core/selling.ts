import { channelOf } from '../host/channel.ts';
import { host } from '../host/index.ts';
import { settings } from '../settings.ts';

/** Returns whether this build and this channel sell anything for money. */
export const sellsForMoney = (): boolean => !settings.cantPay && channelOf(host).sells;

export const notSoldText = (): string => (host.system.ios ? 'IOS系统暂不支持' : '当前版本暂不支持购买');
