import { GRID_AREA, PAGE_CELLS, PAGES, SIZE_BANDS } from '../../data/mergeGrid.ts';

/** How the cells of a tab are distributed over pages. Cells and pages are counted from 0. */

export const pageOf = (cell: number): number => Math.min(PAGES - 1, Math.floor(cell / PAGE_CELLS));

const lastPage = (cells: number): number => pageOf(Math.max(0, cells - 1));

export function cellsOnPage(page: number, cells: number): number {
  const left = Math.max(0, cells - page * PAGE_CELLS);
  return page === PAGES - 1 ? left : Math.min(PAGE_CELLS, left);
}

/** Returns the given page, or the nearest one that has cells. */
export const pageWithin = (page: number, cells: number): number => Math.min(Math.max(0, page), lastPage(cells));

export const arrowsOf = (page: number, cells: number): { back: boolean; forward: boolean } => ({
  back: page > 0,
  forward: page < lastPage(cells),
});

export interface PageLayout {
  columns: number;
  /** Number of places, including empty ones. There are at least two rows. */
  places: number;
  width: number;
  height: number;
  /** Scale of the pictures. */
  scale: number;
  stepX: number;
  stepY: number;
  /** Centre of the first cell, relative to the centre of the page. */
  left: number;
  top: number;
}

/** Returns the layout for a number of columns. Cells that don't fit are scaled down. */
function layOut(count: number, columns: number, availableWidth: number): PageLayout {
  const { width, height, tallest = height, scale, gapX, gapY } = SIZE_BANDS.find(({ upTo }) => count <= upTo)!;
  const across = columns * (width + gapX) - gapX;
  const rows = Math.max(2, Math.ceil(count / columns));
  const down = rows * (height + gapY) - gapY;
  const shrink = Math.min(1, availableWidth / across, GRID_AREA.height / down);
  const stepX = (width + gapX) * shrink;
  const stepY = Math.min((tallest + gapY) * shrink, (GRID_AREA.height + gapY * shrink) / rows);
  return {
    columns,
    places: columns * rows,
    width: width * shrink,
    height: stepY - gapY * shrink,
    scale: scale * shrink,
    stepX,
    stepY,
    left: ((1 - columns) * stepX) / 2,
    top: ((rows - 1) * stepY) / 2,
  };
}

/** Returns the layout with the largest cells for a page. If it is `paged`, it leaves space for the arrows. */
export function pageLayout(count: number, paged = false): PageLayout {
  const availableWidth = GRID_AREA.width - (paged ? GRID_AREA.arrows : 0);
  const { columns } = SIZE_BANDS.find(({ upTo }) => count <= upTo)!;
  let best = layOut(count, columns, availableWidth);
  for (let columnCount = columns + 1; columnCount < count; columnCount++) {
    const layout = layOut(count, columnCount, availableWidth);
    if (layout.width > best.width) best = layout;
  }
  return best;
}

/** Returns the centre of a cell, relative to the centre of its page. */
export const cellPosition = ({ columns, left, top, stepX, stepY }: PageLayout, index: number) => ({
  x: left + (index % columns) * stepX,
  y: top - Math.floor(index / columns) * stepY,
});
