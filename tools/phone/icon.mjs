import { Buffer } from 'node:buffer';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import { root } from '../project.mjs';
import { icon } from './settings.mjs';

const [, box, ground, mark] = /viewBox="([^"]+)"><path fill="([^"]+)"[^>]*>(.*)<\/svg>/s.exec(
  readFileSync(join(root, icon), 'utf8'),
);
const [left, top, side] = box.split(' ').map(Number);

/** The colour on which the mark stands. */
export { ground };

/**
 * Draws the icon as a square picture. At a scale of 1 it fills the picture, below it stands in the middle. The ground
 * has round corners, from 0 (none) to 0.5 (a circle); without a number there is none.
 */
export function draw(size, scale, corners) {
  const width = side / scale;
  const [x, y] = [left, top].map((edge) => edge - (width - side) / 2);
  const under = `<rect x="${x}" y="${y}" width="${width}" height="${width}" rx="${corners * width}" fill="${ground}"/>`;
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="${x} ${y} ${width} ${width}">
    ${corners === undefined ? '' : under}${mark}</svg>`;
  const picture = sharp(Buffer.from(drawing));
  // the store refuses an icon that could let something shine through
  return (corners === 0 ? picture.removeAlpha() : picture).png().toBuffer();
}
