// Creates the images of the tutorial in Arabic and English: node tools/tutorial-pictures.mjs
// Each image shows a page of the app on a phone, with a ring around the element to tap.
import { chromium } from '@playwright/test';
import { mkdirSync } from 'node:fs';

const WIDTH = 640;
const HEIGHT = 800;
/** The size of the phone screen in the image. */
const W = 234;
const H = 484;

const [deep, teal, soft, pale, paper, light, brass] = [
  '#175a63',
  '#3d7f88',
  '#a9c8cb',
  '#dbe8e8',
  '#f4f7f6',
  '#f7e9c9',
  '#b98f3a',
];

/** The SVG paths of the icons. Their origin is the centre of the icon, and they are not mirrored in Arabic. */
const icons = {
  home: 'M-9-1 0-9 9-1M-6.5-3V8.5H6.5V-3M-2 8.5V3H2V8.5',
  services: 'M-1-9A9 9 0 1 0 9 3A8.5 8.5 0 0 1-1-9Z',
  account: 'M0-9A4.2 4.2 0 1 1 0-.6A4.2 4.2 0 1 1 0-9ZM-8 9C-8 4.5-4 3 0 3S8 4.5 8 9Z',
  search: 'M-2.5-8.5A6 6 0 1 1-2.5 3.5A6 6 0 1 1-2.5-8.5ZM2 2 8 8',
  menu: 'M-9-6H9M-9 0H9M-9 6H9',
  place: 'M0 9C-5 3-7 0-7-3A7 7 0 0 1 7-3C7 0 5 3 0 9ZM0-5.5A2.5 2.5 0 1 1 0-.5A2.5 2.5 0 1 1 0-5.5Z',
};

const rect = (x, y, w, h, fill, radius = 0) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${radius}" fill="${fill}"/>`;
const line = (x, y, w, fill = soft, h = 7) => rect(x, y, w, h, fill, h / 2);
const card = (x, y, w, h) => rect(x, y + 2, w, h, pale, 10) + rect(x, y, w, h, '#fff', 10);
const arrow = (x, y) => `<path d="M${x - 3} ${y - 6}l6 6l-6 6" fill="none" stroke="${teal}" stroke-width="3"/>`;
const button = (x, y, w) => rect(x, y, w, 32, deep, 6) + line(x + w / 4, y + 13, w / 2, '#fff');

/** Returns the SVG path of a pointed arch. `middle` is its horizontal centre. */
function arch(middle, width, top, foot, fill) {
  const rise = 0.62 * width;
  const [left, right] = [middle - width / 2, middle + width / 2];
  const [a, b] = [top + 0.45 * rise, top + 0.18 * rise];
  return `<path fill="${fill}" d="M${left} ${foot}V${top + rise}C${left} ${a} ${middle - 0.2 * width} ${b} ${middle} ${top}
    C${middle + 0.2 * width} ${b} ${right} ${a} ${right} ${top + rise}V${foot}Z"/>`;
}
const doorway = (middle, width, top, foot) =>
  arch(middle, width, top, foot, deep) +
  arch(middle, width * 0.84, top + width * 0.13, foot, teal) +
  arch(middle, width * 0.68, top + width * 0.26, foot, light);

/**
 * Returns the tutorial images of the English app by file name. For Arabic the result is mirrored, except for the icons.
 */
function pages(arabic) {
  const icon = (name, x, y, color) =>
    `<path transform="translate(${x} ${y}) scale(${arabic ? -1 : 1} 1)" d="${icons[name]}" fill="none" stroke="${color}"
      stroke-width="2.4" stroke-linejoin="round" stroke-linecap="round"/>`;
  const ring = (x, y, w, h, radius = 12) =>
    `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${radius}" fill="none"
      stroke="${brass}" stroke-width="6"/>`;

  const bar =
    rect(0, 0, W, 48, deep) +
    arch(26, 24, 12, 36, '#fff') +
    arch(26, 12, 22, 36, deep) +
    icon('search', 172, 24, '#fff') +
    icon('menu', 208, 24, '#fff');
  const tabs = (current) =>
    rect(0, H - 50, W, 50, '#fff') +
    rect(0, H - 50, W, 1.5, pale) +
    ['home', 'services', 'account']
      .map((name, i) => icon(name, 39 + 78 * i, H - 25, name === current ? deep : '#8fa5a8'))
      .join('');
  const tabRing = (i) => ring(39 + 78 * i - 26, H - 49, 52, 46, 23);
  const page = (tab, content) => rect(0, 0, W, H, paper) + bar + content + tabs(tab);
  const scene = (y, height) => rect(12, y, W - 24, height, pale, 10) + doorway(W / 2, height * 0.85, y + 8, y + height);

  const home = page(
    'home',
    rect(0, 48, W, 190, teal) +
      card(12, 62, W - 24, 196) +
      scene(62, 110) +
      line(26, 186, 130) +
      line(26, 200, 90) +
      button(24, 216, W - 48) +
      [274, 350].map((y) => card(12, y, W - 24, 62) + rect(24, y + 13, 36, 36, light, 8)).join('') +
      [274, 350].map((y) => line(72, y + 20, 70, teal) + line(72, y + 35, 100) + arrow(204, y + 31)).join(''),
  );
  const services = page(
    'services',
    [60, 244].map((y) => card(12, y, W - 24, 168) + scene(y, 122) + line(26, y + 140, 120, teal, 9)).join(''),
  );
  const search = page(
    'services',
    rect(12, 62, W - 24, 40, '#fff', 8) +
      icon('search', 34, 82, deep) +
      line(54, 78, 90) +
      [122, 200, 278, 356]
        .map((y) => card(12, y, W - 24, 66) + line(26, y + 20, 110, teal) + line(26, y + 37, 140) + arrow(204, y + 33))
        .join(''),
  );
  const details = page(
    'services',
    rect(0, 48, W, 56, '#fff') +
      button(12, 60, W - 24) +
      card(12, 118, W - 24, 300) +
      [136, 208, 280, 352]
        .map(
          (y) => rect(26, y, 26, 26, light, 13) + line(66, y, 80, teal) + line(66, y + 16, 120) + line(66, y + 30, 90),
        )
        .join(''),
  );
  // The menu opens from the right edge in both languages.
  const edge = arabic ? 0 : 50;
  const menu =
    home +
    `<rect width="${W}" height="${H}" fill="#0a1e22" fill-opacity=".55"/>` +
    rect(edge, 0, W - 50, H, '#fff') +
    rect(edge, 0, W - 50, 64, deep) +
    arch(edge + 30, 30, 16, 48, '#fff') +
    arch(edge + 30, 15, 29, 48, deep) +
    [64, 112, 160, 208, 256, 304]
      .map((y) => line(edge + 18, y + 20, y % 96 ? 84 : 104) + rect(edge, y + 47, 184, 1, pale))
      .join('') +
    arrow(edge + 164, 136);
  const mosques = page(
    'none',
    card(12, 62, W - 24, 104) +
      rect(24, 74, W - 48, 36, paper, 6) +
      line(36, 88, 90) +
      button(24, 122, W - 48) +
      [184, 266, 348]
        .map(
          (y) =>
            card(12, y, W - 24, 72) +
            icon('place', 36, y + 36, deep) +
            line(60, y + 22, 100, teal) +
            line(60, y + 40, 130),
        )
        .join(''),
  );
  const account = page(
    'account',
    rect(12, 64, 120, 12, teal, 6) +
      card(12, 92, W - 24, 320) +
      [
        ['#001e7b', 108],
        ['#177c85', 186],
        ['#8d6f1a', 264],
        ['#18560e', 342],
      ]
        .map(
          ([color, y]) =>
            line(26, y, 90, color, 16) +
            line(26, y + 26, 150, teal) +
            line(26, y + 42, 110) +
            rect(12, y + 62, W - 24, 1, pale),
        )
        .join(''),
  );

  return {
    '1_4': home + tabRing(1),
    '2_4': services + ring(8, 56, W - 16, 176),
    '3_4': search + ring(8, 58, W - 16, 48),
    '4_4': details + ring(6, 54, W - 12, 44),
    '1_3': home + ring(185, 1, 46, 46, 23),
    '2_3': menu + ring(edge + 4, 114, 176, 44),
    '3_3': mosques + ring(18, 116, W - 36, 44),
    '1_2': home + tabRing(2),
    '2_2': account + ring(8, 88, W - 16, 82),
  };
}

const picture = (screen, arabic) => `
  <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${HEIGHT}">
    ${rect(0, 0, WIDTH, HEIGHT, pale)}
    ${[8, WIDTH - 8].map((x) => arch(x, 130, 380, HEIGHT, soft) + arch(x, 90, 410, HEIGHT, pale)).join('')}
    ${doorway(WIDTH / 2, 520, 10, HEIGHT)}
    ${rect(143.2, 762, 353.6, 38, '#e3c27a')}
    <g transform="translate(175 200) scale(1.16)">
      ${rect(0, 0, 250, 500, '#0f2f35', 28)}
      <clipPath id="screen"><rect width="${W}" height="${H}" rx="20"/></clipPath>
      <g transform="translate(8 8)" clip-path="url(#screen)">
        <g transform="${arabic ? `translate(${W} 0) scale(-1 1)` : ''}">${screen}</g>
      </g>
    </g>
  </svg>`;

const browser = await chromium.launch({ executablePath: process.env.CHROMIUM_PATH });
const view = await browser.newPage({ viewport: { width: WIDTH, height: HEIGHT }, deviceScaleFactor: 1.5 });
for (const language of ['ar', 'en']) {
  const folder = `public/assets/images/tutorial/${language}`;
  mkdirSync(folder, { recursive: true });
  for (const [name, screen] of Object.entries(pages(language === 'ar'))) {
    await view.setContent(`<body style="margin:0">${picture(screen, language === 'ar')}`);
    await view.screenshot({ path: `${folder}/${name}.png` });
  }
}
await browser.close();
