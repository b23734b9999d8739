import type { VisitedPlayer } from '../../contracts/rewards.ts';
import { isGod, starDetail } from '../../core/cannonKinds.ts';
import { GetMapIndex } from '../../core/cannonRules.ts';
import { decodeNum } from '../../core/encoding.ts';
import { tip } from '../../core/tip.ts';
import { petAttr } from '../../data/pets.ts';
import { eachTick } from '../../engine/component.ts';
import type { Label } from '../../engine/label.ts';
import { Node } from '../../engine/node.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { boxsMap, Global, Main, PlayerInfo, Share } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { PetView } from '../../ui/petView.ts';
import type { PieceLook } from '../../ui/pieceView.ts';
import { onTap } from '../../ui/tap.ts';
import { type Build, type BuiltPiece, buildOf } from './build.ts';
import { reportLayout } from './reportLayout.ts';
import { UpgradeCard } from './upgradeCard.ts';
import { arrangeBuild, arrangeVisit, type VisitParts, visitContentLayout, visitLayout } from './visitLayout.ts';
import { bonusTexts, matchRank, petTexts, upgradeCards } from './visitTexts.ts';

/** Texts and pictures for sharing the player's own battlefield, and that of another player. */
const SHARE_OWN = { text: '速来欣赏我的战场神布局，参观别忘点个赞', picture: 'share-own.png' };
const SHARE_OTHER = { text: '这位大佬布局思路独特，发你一起去围观', picture: 'share-other.png' };

/** Duration of each picture of the pet's animation, in ticks. */
const FRAME_TICKS = 12;

/** Indexes of the saved lists with the players that this player has reported and liked. */
const REPORTED = 0;
const LIKED = 1;
type PlayerList = typeof REPORTED | typeof LIKED;

function addToList(list: PlayerList, { id }: VisitedPlayer): void {
  PlayerInfo.userData.visitData[list].push(id);
  PlayerInfo.saveUserData('userData');
}
const isInList = (list: PlayerList, { id }: VisitedPlayer): boolean => PlayerInfo.userData.visitData[list].includes(id);

/** Converts a piece for display. Gods and demons whose stars are unknown get five. */
function pieceLook({ type, lv, star, dz, fq, d }: BuiltPiece): PieceLook {
  if (type === 3) return { type, lv, star: 0, d: d ?? (star as PieceLook['d']) };
  const stars = d ? decodeNum(starDetail(d)!.star) : Number(star ?? (isGod(lv) ? 5 : 0));
  return { type, lv, star: stars, d: d ?? ({ dz, fq } as PieceLook['d']) };
}

const battlefieldOf = ({ map, score, box, pf }: Build): Node =>
  boxsMap.createPicture({
    mapIndex: map?.mapIndex ?? GetMapIndex(score - 1),
    roads: map,
    pieces: box.map((piece) => ({ x: piece.x, y: piece.y, ...pieceLook(piece) })),
    skins: pf,
  });

/** Animates the pet: it flies and attacks from time to time. */
function animatePet(pet: PetView): void {
  let frame = 0;
  let ticks = 0;
  /** Number of pictures that show it flying. Three pictures of the attack follow. */
  const flyingFrames = (60 * petAttr.interval) / FRAME_TICKS;
  eachTick(pet, () => {
    if (++ticks % FRAME_TICKS > 0) return;
    frame = (frame + 1) % (flyingFrames + 3);
    pet.pose = frame < flyingFrames ? frame % 2 : 2 + frame - flyingFrames;
  });
}

/** Sets the texts of several labels, by their names. */
function setTexts<Name extends string>(labels: Record<NoInfer<Name>, Label>, texts: Record<Name, string>): void {
  for (const name of Object.keys(texts) as Name[]) labels[name].text = texts[name];
}

function createContent(build: Build) {
  const { node, parts } = visitContentLayout();
  parts.boardNode.add(battlefieldOf(build));
  setTexts(parts, bonusTexts(build));
  parts.petNode.active = build.pet !== undefined;
  if (build.pet) {
    setTexts(parts, petTexts(build.pet));
    parts.petView.kind = build.pet.id;
    parts.petView.level = build.pet.lv;
    animatePet(parts.petView);
  }
  /** Shows a tab and returns the new height of the page. */
  const showTab = (tab: number): number => {
    for (const box of [...parts.boxs.children]) box.destroy();
    const upgrades = upgradeCards(build, tab);
    for (const look of upgrades) parts.boxs.add(new UpgradeCard()).show(look);
    parts.noBoxs.text = upgrades.length > 0 ? '' : '这里还什么都没有';
    return arrangeBuild(parts);
  };
  return { node, tabs: parts.tabs, showTab };
}

function showPlayer(parts: VisitParts, build: Build): void {
  if (build.pf.bg) parts.bg.picture = `page/sky-${build.pf.bg}`;
  parts.nameLb.text = build.name;
  parts.vipNode.active = Global.payGame && build.vip > 0;
  parts.vipLb.text = `VIP${build.vip}`;
  parts.vipNode.x = parts.nameLb.x + parts.nameLb.width + 64;
  parts.rankLb.text = `第${build.rank}名`;
  parts.scoreLb.text = `${build.score}关`;
  if (build.dw) {
    const { badge, text } = matchRank(build.dw);
    parts.dwSp.picture = badge;
    parts.dwLb.text = text;
  }
}

/** Connects the buttons for liking, reporting and sharing the visited player. */
function connectButtons({ zanBtn, jubaoBtn, shareBtn }: VisitParts, build: Build): void {
  const showLikes = () => {
    const liked = isInList(LIKED, build);
    zanBtn.text = `点赞（${build.zan + Number(liked)}）`;
    zanBtn.enabled = !liked && !build.own;
  };
  showLikes();
  zanBtn.tapped = () => {
    addToList(LIKED, build);
    showLikes();
  };
  jubaoBtn.tapped = () => {
    if (build.own) tip('不能举报自己');
    else if (isInList(REPORTED, build)) tip('已举报过该用户');
    else Main.open('jubaoNode', build);
  };
  shareBtn.tapped = () => {
    const { id, score, rank, name, vip } = build;
    Share.share(undefined, {
      ...(build.own ? SHARE_OWN : SHARE_OTHER),
      query: { visit: 1, id, score, rank, name, vip },
      shareTime: 0,
    });
  };
}

/** Creates the window for visiting a player: their battlefield and everything that makes it strong. */
export function visit(player: VisitedPlayer): GameWindow | undefined {
  const build = buildOf(player);
  const { node, parts } = visitLayout();
  const page = createContent(build);
  let height = page.showTab(0);
  const list = new ScrollList({
    width: 750,
    height: 100,
    rowHeight: height,
    make: () => new Node(),
    fill: (row) => {
      row.add(page.node).y = height / 2;
    },
  });
  list.items = [0];
  parts.scrollNode.add(list);
  page.tabs.onChoose = (tab) => {
    // Keep what is in view in place, even if the new page is shorter.
    height = Math.max(page.showTab(tab), list.offset + list.height);
    list.rowHeight = height;
  };

  const visitWindow = new FullScreenWindow(node, (space) => {
    list.height = arrangeVisit(parts, space);
    list.rowHeight = height;
  });
  showPlayer(parts, build);
  connectButtons(parts, build);
  onTap(parts.clsBtn, () => visitWindow.close());
  return visitWindow;
}

/** Creates the popup for reporting a player. Each player can be reported once; the report only stays on this device. */
export function jubaoNode(player: VisitedPlayer): GameWindow | undefined {
  const { node, parts } = reportLayout();
  parts.reason.maxLength = 50;
  parts.okBtn.tapped = () => {
    if (!parts.reason.text.trim()) {
      tip('请输入理由');
      return;
    }
    addToList(REPORTED, player);
    node.close(() => tip('已在这台设备上记下'));
  };
  return node;
}
