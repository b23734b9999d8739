/*
 * Stacks the headings and texts of all sections in one tall page node and hands that page to a
 * scroll list as its single row. The constructor does all the work; `make` returns the finished
 * page, so `fill` has nothing to do.
 */
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { ScrollList } from '../engine/scroll.ts';
import { Popup } from './popup.ts';
import { onPaper, TEXT } from './style.ts';

const WIDTH = 660;
const HEIGHT = 960;
const TEXT_WIDTH = WIDTH - 110;
const BODY = { ...onPaper(23), line: 1.55 };

/** A popup for long texts: sections with headings that the reader pushes up and down. */
export class TextView extends Popup {
  constructor(title: string, sections: readonly (readonly [heading: string, text: string])[]) {
    super({ width: WIDTH, height: HEIGHT, title });
    const page = new Node();
    let height = 0;
    const put = (label: Label, gap: number) => {
      page.add(label).place(-TEXT_WIDTH / 2, -height - label.height / 2);
      height += label.height + gap;
    };
    for (const [heading, text] of sections) {
      put(new Label(heading, TEXT.rowTitle, { align: 'left' }), 2);
      put(new Label(text, BODY, { align: 'left', maxWidth: TEXT_WIDTH }), 22);
    }
    // `put` built the page downwards from y = 0. Moving each label up by half the height centres
    // the row: a height of 400 spans 200 to -200.
    for (const label of page.children) label.y += height / 2;
    const list = this.bg.add(
      new ScrollList<Node>({
        width: TEXT_WIDTH + 20,
        height: HEIGHT - 130,
        rowHeight: height,
        make: () => page,
        fill() {},
      }),
    );
    list.y = -14;
    list.items = [page];
  }
}
