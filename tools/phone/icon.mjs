import { Buffer } from 'node:buffer';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import sharp from 'sharp';
import { root } from '../project.mjs';
import { appIcon } from './settings.mjs';

const svg = readFileSync(join(root, appIcon), 'utf8');
const [, viewBox, background, logo] = /viewBox="([^"]+)"><path fill="([^"]+)"[^>]*>(.*)<\/svg>/s.exec(svg);
const [left, top, logoSize] = viewBox.split(' ').map(Number);

export const backgroundColor = background;

/**
 * Draws the app icon as a PNG with the given size in pixels. With a scale below 1 the logo is smaller than the image.
 * `corners` is the radius of the background, from 0 (square) to 0.5 (circle). Without it the background is transparent.
 */
export function drawIcon(size, scale, corners) {
  const width = logoSize / scale;
  const margin = (width - logoSize) / 2;
  const [x, y] = [left - margin, top - margin];
  const backgroundShape =
    corners === undefined
      ? ''
      : `<rect x="${x}" y="${y}" width="${width}" height="${width}" rx="${corners * width}" fill="${backgroundColor}"/>`;
  const image = sharp(
    Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="${x} ${y} ${width} ${width}">
    ${backgroundShape}${logo}</svg>`),
  );
  // The App Store rejects icons with an alpha channel.
  if (corners === 0) image.removeAlpha();
  return image.png().toBuffer();
}
