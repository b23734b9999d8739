/** The event centre and its windows, which are lazy-loaded together. */
export { activity } from './centre/activity.ts';
export { activityPage } from './centre/activityPage.ts';
export { noticeNode } from './centre/notice.ts';
export { fanbei } from './double/fanbei.ts';
export { mrhlNode } from './luxury/mrhl.ts';
export { pvpZS, taluoOdds } from './stones/pvpZS.ts';
export { zhuanpan, zhuanpanOdds } from './wheel/zhuanpan.ts';
export { xuyuan, xyChoose } from './wish/xuyuan.ts';
