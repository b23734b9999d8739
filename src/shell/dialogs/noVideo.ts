import type { WindowKind } from '../../contracts/windows.ts';
import { type Cost, canPay } from '../../core/costs.ts';
import { channel } from '../../host/channel.ts';
import { noVideoLayout, VIDEO_PRICE } from './noVideoLayout.ts';

const PRICE: Cost = { kind: 'diamond', num: VIDEO_PRICE };

/** Tells the player that there is no video. With `diamonds` they can buy the reward instead, if they have enough. */
export const adFailTipNode: WindowKind<[diamonds?: boolean, earned?: () => void]> = {
  bundles: ['shared'],
  make(diamonds = false, earned) {
    const isSold = diamonds && canPay(PRICE);
    const { node, parts } = noVideoLayout(isSold);
    const [missing, later] = channel.limitsVideos
      ? ['今日视频次数已用完', '请明日继续']
      : ['视频库存暂时不足', '请稍后再试'];
    parts.text.text = `${missing}\n${isSold ? '是否使用钻石代替？' : later}`;
    parts.buy.sell(PRICE, () => {
      earned?.();
      node.close();
    });
    parts.close.tapped = () => node.close();
    return node;
  },
};
