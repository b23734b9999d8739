import { GRID_ROOM, PAGE_CELLS, PAGES, SIZE_BANDS } from '../../data/board.ts';

/** How the cells of a tab spread over its pages. Cell and page numbers count from 0. */

export const pageOf = (cell: number): number => Math.min(PAGES - 1, Math.floor(cell / PAGE_CELLS));

const lastPage = (cells: number): number => pageOf(Math.max(0, cells - 1));

export function cellsOnPage(page: number, cells: number): number {
  const left = Math.max(0, cells - page * PAGE_CELLS);
  return page === PAGES - 1 ? left : Math.min(PAGE_CELLS, left);
}

/** The page to show after an arrow, or after cells have left: never one without cells. */
export const pageWithin = (page: number, cells: number): number => Math.min(Math.max(0, page), lastPage(cells));

export const arrowsOf = (page: number, cells: number): { back: boolean; forward: boolean } => ({
  back: page > 0,
  forward: page < lastPage(cells),
});

export interface PageLayout {
  columns: number;
  /** Cells and empty places, at least two rows. */
  places: number;
  width: number;
  height: number;
  /** Of the piece's picture. */
  scale: number;
  stepX: number;
  stepY: number;
  /** Middle of the first cell, from the middle of the page. */
  left: number;
  top: number;
}

/** Cells of a band in so many columns, made smaller where the room ends. */
function layOut(count: number, columns: number, room: number): PageLayout {
  const { width, height, tallest = height, scale, gapX, gapY } = SIZE_BANDS.find(({ upTo }) => count <= upTo)!;
  const across = columns * (width + gapX) - gapX;
  const rows = Math.max(2, Math.ceil(count / columns));
  const down = rows * (height + gapY) - gapY;
  const fit = Math.min(1, room / across, GRID_ROOM.height / down);
  const stepX = (width + gapX) * fit;
  const stepY = Math.min((tallest + gapY) * fit, (GRID_ROOM.height + gapY * fit) / rows);
  return {
    columns,
    places: columns * rows,
    width: width * fit,
    height: stepY - gapY * fit,
    scale: scale * fit,
    stepX,
    stepY,
    left: ((1 - columns) * stepX) / 2,
    top: ((rows - 1) * stepY) / 2,
  };
}

/** The layout of a page with so many cells, in the columns that leave them largest; `paged` leaves room for arrows. */
export function pageLayout(count: number, paged = false): PageLayout {
  const room = GRID_ROOM.width - (paged ? GRID_ROOM.arrows : 0);
  const { columns } = SIZE_BANDS.find(({ upTo }) => count <= upTo)!;
  let best = layOut(count, columns, room);
  for (let more = columns + 1; more < count; more++) {
    const layout = layOut(count, more, room);
    if (layout.width > best.width) best = layout;
  }
  return best;
}

/** Middle of a cell, from the middle of its page. */
export const cellPosition = ({ columns, left, top, stepX, stepY }: PageLayout, index: number) => ({
  x: left + (index % columns) * stepX,
  y: top - Math.floor(index / columns) * stepY,
});
