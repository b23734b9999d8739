import { channelOf } from '../host/channel.ts';
import { host } from '../host/index.ts';
import { settings } from '../settings.ts';

/** Something can be bought for money: in this build, and where it runs. */
export const sells = (): boolean => !settings.cantPay && channelOf(host).sells;

export const notSoldText = (): string => (host.system.ios ? 'IOS系统暂不支持' : '当前版本暂不支持购买');
