/** The event centre and its windows, which are lazy-loaded together. */
export { activity } from './centre/eventListWindow.ts';
export { activityPage } from './centre/eventPageWindow.ts';
export { noticeNode } from './centre/noticeWindow.ts';
export { fanbei } from './double/doubleWindow.ts';
export { mrhlNode } from './luxury/luxuryWindow.ts';
export { pvpZS, taluoOdds } from './stones/stonesWindow.ts';
export { zhuanpan, zhuanpanOdds } from './wheel/wheelWindow.ts';
export { xuyuan, xyChoose } from './wish/wishWindow.ts';
