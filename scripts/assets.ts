import { buildFonts } from './fonts.ts';
import { buildPictures } from './pictures.ts';

await Promise.all([buildPictures(), buildFonts()]);
