/** Best stages, counted from 0, at which a larger battlefield replaces the current one. */
export const fieldStages = [
  15, 60, 120, 199, 399, 699, 1099, 1499, 1999, 2499, 2999, 3499, 3999, 4499, 4999, 5499, 5999, 6499, 6999, 7499, 7999,
  8499, 8999, 9499, 9999, 10499, 10999, 11499, 11999, 12499, 12999, 13499, 13999, 14999,
];

/** Tint of the battlefield for each tile skin. */
export const mapBgColor = [0x145a64, 0xdca146, 0xc88d32, 0x57c6ff, 0x875a32];

/** Tint of the stage strip for each background skin. The last one is also used for all further skins. */
export const stageTopColor = [0xffffff];
