import type { LegalText } from '../data/legal.ts';
import { wayToHomeScreen } from '../host/kit.ts';
import { privacyNote } from '../host/services.ts';

/** Returns the text about the age rating. `sells` means that some things cost money. */
export const ageHint = (sells: boolean): LegalText => ({
  title: '适龄提示',
  sections: [
    ['适合年龄', '本游戏适合8岁及以上的玩家。低龄玩家请在监护人的陪伴下游玩。'],
    ['玩法', '用手指合成炮台、摆放炮台，抵挡可爱的怪物。画面是卡通风格，没有血腥、恐怖的内容，也不能和陌生人聊天。'],
    ['休息', '炮台会自己战斗，离开也有收益，不必一直盯着屏幕。每玩一会儿，请让眼睛休息一下。'],
    ...(sells ? [] : [['花钱', '这个版本不能付费。抽奖只用游戏里得到的钻石和券。'] as const]),
  ],
});

/** Returns answers to the most frequent questions, because the game has no customer service. */
export const help = (): LegalText => ({
  title: '常见问题',
  sections: [
    ['进度不见了', '进度保存在您这台设备的浏览器里。请用原来的浏览器、原来的网址打开，并关闭无痕模式。'],
    ['没有声音', '请调高音量，关闭静音，再到战斗页右上角的设置里打开音乐和音效。'],
    ['画面卡住或空白', '请刷新页面，进度不会丢失。仍不正常时，请更新浏览器，或换一个再试。'],
    ['想更快打开游戏', wayToHomeScreen()],
    ['排行榜上是谁', `榜上的其他玩家由游戏虚构。${privacyNote() ? '' : '您的进度不会上传，别人也看不到。'}`],
  ],
});
