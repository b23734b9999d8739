/*
 * Starts the engine without the game and fills a page with sample widgets, using made-up texts and
 * amounts. `show` runs once on load: it publishes `Global`, opens the screen, waits for the fonts
 * and pictures, and then builds the page from top to bottom, mostly with `rowOf`. The popup, the
 * tips and the particles are created along the way, and the last row of buttons triggers them. The
 * page is played on the stage once it is complete.
 */
import { createGlobal } from '../core/global.ts';
import { loadBundle } from '../engine/bundles.ts';
import { loadFonts, loadLateFonts } from '../engine/fonts.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Particles } from '../engine/particles.ts';
import { Screen } from '../engine/screen.ts';
import { ScrollList } from '../engine/scroll.ts';
import { Sprite } from '../engine/sprite.ts';
import { TextBox } from '../engine/textBox.ts';
import { publish } from '../singletons.ts';
import { Button, type ButtonColour } from './button.ts';
import { Countdown } from './countdown.ts';
import { Counter } from './counter.ts';
import { FlowTips } from './flowTips.ts';
import { ItemCell } from './itemCell.ts';
import { PieceView } from './piece.ts';
import { Popup } from './popup.ts';
import { ProgressBar } from './progress.ts';
import { RewardGrid } from './rewardGrid.ts';
import { RoundButton, type RoundColour } from './roundButton.ts';
import { COLOUR, onColour, TEXT } from './style.ts';
import { Tabs } from './tabs.ts';
import { Toggle } from './toggle.ts';

/** Every widget on one page, to compose screens from: open /gallery.html in the development server. */

function piece(type: 1 | 2 | 3, lv: number, star = 0, d?: object): PieceView {
  const view = new PieceView();
  // The cast lets the samples pass any object as `d` without matching the type of real piece data.
  view.show({ type, lv, star, d: d as never });
  return view;
}

/**
 * Places the nodes side by side, centred on x = 0, with gaps of 14. Four buttons of width 160 take
 * 4 × 174 − 14 = 682 units, so the first one is centred at −341 + 80 = −261. Widths are read once,
 * so set them before the call: a node that is resized later doesn't move its neighbours.
 */
function rowOf(parent: Node, y: number, ...nodes: Node[]): void {
  // Starting at −14 cancels the gap that is counted after the last node.
  const width = nodes.reduce((sum, node) => sum + node.width + 14, -14);
  let x = -width / 2;
  for (const node of nodes) {
    parent.add(node).place(x + node.width / 2, y);
    x += node.width + 14;
  }
}

function popup(): Popup {
  const window = new Popup({ width: 680, height: 800, title: '每日任务', tabs: ['每日', '成就', '宝箱'] });
  window.tabs?.point(1, true);
  const list = window.bg.add(
    new ScrollList<number>({
      width: 640,
      height: 560,
      rowHeight: 150,
      gap: 12,
      // Builds the parts of a row with empty or fixed contents; `fill` writes what depends on the
      // item.
      make() {
        const row = new Sprite('ui/row');
        row.width = 620;
        row.height = 150;
        row.add(new Label('', TEXT.rowTitle, { align: 'left' })).place(-284, 30);
        const bar = row.add(new ProgressBar(200, 30, 'green'));
        bar.place(-184, -26);
        row.add(new ItemCell('icon/diamond', 1, '20', 90)).place(20, 0);
        row.add(new Button('领取', { width: 166, height: 86 })).place(208, 0);
        return row;
      },
      fill(row, item) {
        // Finds the parts by their position among the children, so the label and the bar must stay
        // the first two that `make` adds, in this order. Item 5 sets the share to 0.25 and the
        // text to 5/20.
        (row.children[0] as Label).text = `合成炮台 ${item}`;
        (row.children[1] as ProgressBar).share = item / 20;
        (row.children[1] as ProgressBar).text = `${item}/20`;
      },
    }),
  );
  list.y = 40;
  list.items = Array.from({ length: 20 }, (_, index) => index + 1);
  rowOf(
    window.bg,
    -350,
    new Button('一键领取', { width: 270 }),
    new Button('双倍领取', { width: 270, colour: 'yellow', icon: 'icon/video' }),
  );
  return window;
}

async function show(): Promise<void> {
  publish('Global', createGlobal());
  const screen = await Screen.open(document.querySelector('canvas')!);
  // Fonts and bundle load at the same time. The bundle's result is the one needed here, so that of
  // the fonts is skipped.
  const [, bundle] = await Promise.all([loadFonts('fonts/'), loadBundle('game', 'bundles/game/')]);
  // `rest` is optional, so a bundle without it adds no wait. No widget is created before this has
  // finished, and if any loading step fails, the page isn't built at all.
  await Promise.all([bundle.rest?.(), loadLateFonts('fonts/')]);
  const page = new Node();
  const colours: ButtonColour[] = ['green', 'yellow', 'blue', 'red'];
  const gold = new Counter('icon/gold', COLOUR.gold);
  const diamonds = new Counter('icon/diamond', COLOUR.diamond);
  gold.text = '36.8a';
  diamonds.text = '1280';
  rowOf(page, 590, gold, diamonds, new Toggle(true), new Toggle());
  rowOf(page, 490, ...colours.map((colour) => new Button('按钮', { colour, width: 160 })));
  const off = new Button('未完成', { width: 160 });
  off.enabled = false;
  const pointed = new Button('看视频', { width: 200, colour: 'yellow', icon: 'icon/video' });
  pointed.point = true;
  // Both countdowns read a constant, so the value they are given doesn't run down. The second one
  // shows the 'words' format with a large value.
  rowOf(page, 385, off, pointed, new Countdown(() => 272), new Countdown(() => 200_000, 'words'));
  const rounds: RoundColour[] = ['blue', 'yellow', 'green', 'red'];
  rowOf(page, 280, ...rounds.map((colour) => new RoundButton('icon/gear', { colour, caption: '设置' })));
  const tabs = new Tabs(['光明', '暗影', '塔楼', '神魔'], {
    width: 162,
    height: 58,
    step: 171,
    dark: true,
    size: 26,
  });
  tabs.count(0, '10/12');
  tabs.count(1, '7/12');
  tabs.lock(2, true);
  page.add(tabs).y = 190;
  rowOf(page, 80, piece(1, 1), piece(2, 7), piece(1, 15, 2), piece(2, 33, 6), piece(1, 18, 9, { dz: 0 }));
  // Kept in a variable because the first two pieces get their marks before the row is laid out.
  // The other two show a tower with data of its own and a piece with a high star count.
  const marked = [piece(1, 3), piece(2, 12), piece(3, 2, 0, { t: 3, n: 5200 }), piece(2, 22, 12)];
  marked[0].mark = 'lit';
  marked[1].mark = 'dark';
  rowOf(page, -60, ...marked);
  page.add(
    new RewardGrid([
      { picture: 'icon/gold', grade: 0, count: '5a' },
      { picture: 'icon/diamond', grade: 1, count: '20' },
      { picture: 'icon/gem', grade: 2, count: '100' },
      { picture: 'item/1002', grade: 0, count: '1' },
      { picture: 'item/1015', grade: 2, count: '3' },
    ]),
  ).y = -190;
  const name = new TextBox(300, 60, onColour(28), '请输入昵称');
  const field = name.add(new Sprite('ui/counter'), 0);
  // The background takes its size from the text box, so changing the box above is enough.
  field.width = name.width;
  field.height = name.height;
  // Mixes bold, colour and an outline nested in a colour, and ends the first colour with a short
  // closing tag, so that a single label tries out these forms.
  const words = '品质 <color=#22CAFF>稀有</c>，<b>攻击</b>增加<color=#F68B03><outline>20%</outline></color>';
  rowOf(page, -300, name, new Label(words, TEXT.counter, { marked: true }));
  const window = popup();
  const tips = new FlowTips(page);
  const sparks = new Particles();
  const stars = {
    pictures: ['fx/star'],
    count: 24,
    speed: [200, 500],
    life: [0.5, 1],
    gravity: 900,
    spin: 200,
  } as const;
  // Pairs each caption with what a tap does. The burst starts at y = −420, the height of the
  // button row itself.
  const actions: [string, () => void][] = [
    ['窗口', () => window.open()],
    ['提示', () => tips.show('金币不足', undefined, -200, 200)],
    ['星星', () => sparks.burst(0, -420, stars)],
  ];
  // `Object.assign` returns the button it was given, so the result is still a list of buttons that
  // `rowOf` can place.
  const buttons = actions.map(([text, tapped]) => Object.assign(new Button(text), { tapped }));
  rowOf(page, -420, ...buttons);
  page.add(sparks);
  page.add(window);
  screen.stage.play(page);
  screen.run();
  // Makes the screen and the popup reachable from the browser's console, for example to call
  // `popup.open(false)`.
  Object.assign(globalThis, { screen, popup: window });
}

// Nothing waits for the promise, so a failed load appears as an unhandled rejection in the
// console.
void show();
